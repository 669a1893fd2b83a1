import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Connect, Plugin, ViteDevServer } from 'vite'
import { WebSocketServer } from 'ws'
import { members } from './content/members.ts'
import { drawMap, drawPicture } from './content/picture.ts'
import { playTune } from './content/tune.ts'
import type { Site } from './site.ts'

/** The site's own, for builds that take it. */
const STYLE = ':root { --action: #7c3aed; --action-pale: #f1ebfd; --action-strong: #4c1d95; }'

/** Answers for the site on the port of the page that it serves, in development and in tests. */
export function sitePlugin(given?: Site): Plugin {
  let site = given && Promise.resolve(given)
  const getSite = () => (site ??= loadSite())

  return {
    name: 'site',
    configureServer({ middlewares, httpServer, watcher }) {
      middlewares.use(listen(getSite))
      listenToSockets(httpServer, getSite)
      if (process.env.VITEST) return
      httpServer?.once('listening', () => setTimeout(greet, 100))
      watcher.on('all', (_event, file) => {
        if (file.startsWith(import.meta.dirname)) site = undefined
      })
    },
    configurePreviewServer({ middlewares, httpServer }) {
      middlewares.use(listen(getSite))
      listenToSockets(httpServer as ViteDevServer['httpServer'], getSite)
    },
  }
}

/** The build's settings, and this file with them, are read in plain Node, which can't look for the packages' files. */
async function loadSite(): Promise<Site> {
  const { runnerImport } = await import('vite')
  const { module } = await runnerImport<typeof import('./site.ts')>(`${import.meta.dirname}/site.ts`)
  return new module.Site()
}

function greet() {
  const { sEmail, sPassword } = members()[0]!
  console.log(`\n  Sign in as  ${sEmail}  with the password  ${sPassword}\n`)
}

/** The chat's, beside those that the development server has for itself. */
function listenToSockets(server: ViteDevServer['httpServer'], getSite: () => Promise<Site>) {
  const sockets = new WebSocketServer({ noServer: true })
  server?.on('upgrade', async (request: IncomingMessage, stream, head) => {
    if (request.url !== '/chat') return
    const site = await getSite()
    sockets.handleUpgrade(request, stream, head, socket => site.connect(socket))
  })
}

function listen(getSite: () => Promise<Site>): Connect.NextHandleFunction {
  return async (request, response, next) => {
    const url = new URL(request.url!, 'http://localhost')
    const picture = /^\/picture\/(.+)\.svg$/.exec(url.pathname)?.[1]
    if (url.pathname === '/maps/api/staticmap') return send(response, 'image/svg+xml', drawMap())
    if (url.pathname.endsWith('/css/android_3.css')) return send(response, 'text/css', STYLE)
    const upload = /^\/upload\/(\d+)$/.exec(url.pathname)?.[1]
    if (picture) return send(response, 'image/svg+xml', drawPicture(decodeURIComponent(picture)))
    if (upload) {
      const file = (await getSite()).uploads[+upload]
      return file ? sendFile(request, response, file) : next()
    }
    const song = /^\/song\/(\d+)\.wav$/.exec(url.pathname)?.[1]
    if (song) return sendFile(request, response, { type: 'audio/wav', content: playTune(+song) })
    const { api, query } = readAddress(url)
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
      if (reply === undefined) breakOff(response)
      else if (reply instanceof Response) await forward(response, reply)
      else if (redirect) response.writeHead(302, { Location: redirect }).end()
      else send(response, 'application/json', JSON.stringify(reply))
    } catch (error) {
      console.error(api, error)
      response.statusCode = 500
      send(response, 'application/json', '{}')
    }
  }
}

function send(response: ServerResponse, type: string, content: string | Uint8Array) {
  response.setHeader('Content-Type', type)
  response.setHeader('Cache-Control', 'no-store')
  response.end(content)
}

async function forward(response: ServerResponse, reply: Response) {
  response.statusCode = reply.status
  send(response, reply.headers.get('Content-Type') ?? 'text/html', await reply.text())
}

/** Players ask for a part of a file when somebody skips ahead. */
function sendFile(
  { headers }: IncomingMessage,
  response: ServerResponse,
  { type, content }: { type: string; content: Uint8Array },
) {
  response.setHeader('Accept-Ranges', 'bytes')
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? []
  if (!from) return send(response, type, content)
  const part = content.subarray(+from, to ? +to + 1 : undefined)
  response.statusCode = 206
  response.setHeader('Content-Range', `bytes ${from}-${+from + part.length - 1}/${content.length}`)
  send(response, type, part)
}

/**
 * What an address asks for: everything behind the request's path is its data. The map service's requests are the paths
 * themselves, and those of another chat begin with its name.
 */
export function readAddress({ searchParams, search, pathname }: URL) {
  if (pathname.startsWith('/maps/')) return { api: pathname.slice(1), query: parseQuery(search) }
  if (pathname.startsWith('/cometchat/')) return { api: `cometchat/${searchParams.get('q')}`, query: {} }
  const api = searchParams.get('request') ?? ''
  return {
    api,
    query: api ? parseQuery(search.slice(search.indexOf('request=' + api) + 'request='.length + api.length)) : {},
  }
}

/** Loses a reply on its way. One that had not begun would make the browser ask again by itself. */
function breakOff(response: ServerResponse) {
  response.writeHead(200, { 'Content-Type': 'application/json', 'Content-Length': 100 })
  response.write('{', () => response.destroy())
}

/** `a[b]=1` becomes `{ a: { b: '1' } }`. */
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
