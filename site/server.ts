import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Connect, Plugin, ViteDevServer } from 'vite'
import { WebSocketServer } from 'ws'
import { createSampleMembers } from './content/members.ts'
import { drawMap, drawPicture } from './content/picture.ts'
import { createTune } from './content/tune.ts'
import type { Site } from './site.ts'

/** The site's own stylesheet, for builds with `VITE_SITE_CSS`. */
const STYLE = ':root { --action: #7c3aed; --action-pale: #f1ebfd; --action-strong: #4c1d95; }'

/**
 * A plug-in with which Vite's server not only delivers the app, but also answers its requests to the site. Without
 * `existingSite`, it creates a site, and a new one whenever a file in `site/` changes.
 */
export function sitePlugin(existingSite?: Site): Plugin {
  let site = existingSite && Promise.resolve(existingSite)
  const getSite = () => (site ??= createSite())

  return {
    name: 'site',
    configureServer({ middlewares, httpServer, watcher }) {
      middlewares.use(createMiddleware(getSite))
      acceptSockets(httpServer, getSite)
      if (process.env.VITEST) return
      httpServer?.once('listening', () => setTimeout(printSignIn, 100))
      watcher.on('all', (_event, file) => {
        if (file.startsWith(import.meta.dirname)) site = undefined
      })
    },
    configurePreviewServer({ middlewares, httpServer }) {
      middlewares.use(createMiddleware(getSite))
      acceptSockets(httpServer as ViteDevServer['httpServer'], getSite)
    },
  }
}

/**
 * Loads `site.ts` through Vite, because it uses `import.meta.glob`, which only Vite knows. An `import` at the top of this
 * file would fail: Vite's configuration imports this file, and runs in plain Node.
 */
async function createSite(): Promise<Site> {
  const { runnerImport } = await import('vite')
  const { module } = await runnerImport<typeof import('./site.ts')>(`${import.meta.dirname}/site.ts`)
  return new module.Site()
}

function printSignIn() {
  const { sEmail, sPassword } = createSampleMembers()[0]!
  console.log(`\n  Sign in as  ${sEmail}  with the password  ${sPassword}\n`)
}

/** Accepts the WebSockets of the chat, and leaves all others to Vite's own server. */
function acceptSockets(server: ViteDevServer['httpServer'], getSite: () => Promise<Site>) {
  const sockets = new WebSocketServer({ noServer: true })
  server?.on('upgrade', async (request: IncomingMessage, stream, head) => {
    if (request.url !== '/chat') return
    const site = await getSite()
    sockets.handleUpgrade(request, stream, head, socket => site.connect(socket))
  })
}

interface SiteFile {
  type: string
  content: string | Uint8Array
}

/** The site's files, by patterns of their paths. A function receives what the parentheses in its pattern match. */
const files: [path: RegExp, find: (name: string, site: Site) => SiteFile | undefined][] = [
  [/^\/maps\/api\/staticmap$/, () => ({ type: 'image/svg+xml', content: drawMap() })],
  [/\/css\/android_3\.css$/, () => ({ type: 'text/css', content: STYLE })],
  [/^\/picture\/(.+)\.svg$/, name => ({ type: 'image/svg+xml', content: drawPicture(decodeURIComponent(name)) })],
  [/^\/song\/(\d+)\.wav$/, number => ({ type: 'audio/wav', content: createTune(Number(number)) })],
  [/^\/upload\/(\d+)$/, (number, { uploads }) => uploads[Number(number)]],
]

/** Returns a function that answers all requests for the site, and leaves the others to Vite. */
function createMiddleware(getSite: () => Promise<Site>): Connect.NextHandleFunction {
  return async (request, response, next) => {
    const url = new URL(request.url!, 'http://localhost')
    for (const [path, find] of files) {
      const match = path.exec(url.pathname)
      const file = match && find(match[1]!, await getSite())
      if (file) return sendFile(request, response, file)
    }
    const { api, query } = parseRequestUrl(url)
    if (!api) return next()

    try {
      const site = await getSite()
      const { data, files } = await readBody(request, site)
      const token = String(request.headers.token ?? data.token ?? '')
      const reply = await site.handle({
        api,
        method: request.method!,
        token,
        language: String(request.headers.kl4lang),
        data: { ...query, ...data },
        files,
        port: request.socket.localPort,
      })
      const { redirect } = (reply ?? {}) as { redirect?: string }
      if (reply === undefined) breakConnection(response)
      else if (reply instanceof Response) await sendResponse(response, reply)
      else if (redirect) response.writeHead(302, { Location: redirect }).end()
      else sendContent(response, 'application/json', JSON.stringify(reply))
    } catch (error) {
      console.error(api, error)
      response.statusCode = 500
      sendContent(response, 'application/json', '{}')
    }
  }
}

function sendContent(response: ServerResponse, type: string, content: string | Uint8Array) {
  response.setHeader('Content-Type', type)
  response.setHeader('Cache-Control', 'no-store')
  response.end(content)
}

async function sendResponse(response: ServerResponse, reply: Response) {
  response.statusCode = reply.status
  sendContent(response, reply.headers.get('Content-Type') ?? 'text/html', await reply.text())
}

/** Sends a file, or only the part that a player requests after the member has skipped ahead. */
function sendFile({ headers }: IncomingMessage, response: ServerResponse, { type, content }: SiteFile) {
  response.setHeader('Accept-Ranges', 'bytes')
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? []
  if (!from) return sendContent(response, type, content)
  const bytes = Buffer.from(content)
  const part = bytes.subarray(+from, to ? +to + 1 : undefined)
  response.statusCode = 206
  response.setHeader('Content-Range', `bytes ${from}-${+from + part.length - 1}/${bytes.length}`)
  sendContent(response, type, part)
}

/**
 * Returns the name and the data of the request that is sent to an address. For "?m=lite&request=blog/view&iEntryId=7", these
 * are "blog/view" and `{ iEntryId: '7' }`. The map service and the chat "cometchat" have addresses in other formats.
 */
export function parseRequestUrl({ searchParams, search, pathname }: URL) {
  if (pathname.startsWith('/maps/')) return { api: pathname.slice(1), query: parseQuery(search) }
  if (pathname.startsWith('/cometchat/')) return { api: `cometchat/${searchParams.get('q')}`, query: {} }
  const api = searchParams.get('request') ?? ''
  return {
    api,
    query: api ? parseQuery(search.slice(search.indexOf('request=' + api) + 'request='.length + api.length)) : {},
  }
}

/** Breaks the connection in the middle of the response. If it broke sooner, the browser itself would repeat the request. */
function breakConnection(response: ServerResponse) {
  response.writeHead(200, { 'Content-Type': 'application/json', 'Content-Length': 100 })
  response.write('{', () => response.destroy())
}

/** Parses a query string. For example, `a[b]=1` becomes `{ a: { b: '1' } }`. */
function parseQuery(query: string): Record<string, any> {
  const data: Record<string, any> = {}
  for (const [name, value] of new URLSearchParams(query)) {
    const keys = name.split(/[[\]]+/).filter(Boolean)
    const last = keys.pop()
    if (last === undefined) continue
    let place = data
    for (const key of keys) place = place[key] ??= {}
    place[last] = value
  }
  return data
}

/** Stores the uploaded files of a request. Returns its fields, and the addresses of the files. */
async function readBody(request: IncomingMessage, site: Site) {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const body = Buffer.concat(chunks)
  const type = request.headers['content-type'] ?? ''
  if (!type.startsWith('multipart/')) return { data: body.length ? JSON.parse(body.toString()) : {}, files: [] }

  const data: Record<string, any> = {}
  const files = []
  for (const [field, value] of await new Response(body, { headers: { 'Content-Type': type } }).formData()) {
    if (typeof value === 'string') {
      data[field] = value
      continue
    }
    site.uploads.push({ type: value.type, content: new Uint8Array(await value.arrayBuffer()) })
    files.push({ field, name: value.name, type: value.type, url: `/upload/${site.uploads.length - 1}` })
  }
  return { data, files }
}
