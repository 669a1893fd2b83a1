import { onTestFinished, vi } from 'vitest'
import { $modal } from '@/global/dialog/modal'
import { parseRequestUrl } from './server.ts'
import { Site } from './site.ts'

/**
 * Creates a new site, which answers all requests and uploads of the app until the test ends.
 *
 *     const site = mockSite()
 *     site.next('friend/confirm', 'refuse')
 *
 * Requests that need a session carry the sample member's token, unless the test signs someone in.
 */
export function mockSite(): Site {
  const site = new Site()

  async function fetchFromSite(address: string, { method = 'GET', headers = {}, body }: RequestInit = {}) {
    const { api, query } = parseRequestUrl(new URL(address, 'http://localhost'))
    // The app also fetches files of the device, such as photos. Their addresses don't name a request.
    if (!api) return new Response('a picture')
    const { data, files } =
      body instanceof FormData ? readForm(body) : { data: JSON.parse(String(body ?? '{}')), files: [] }
    const { token = '', kl4lang: language } = headers as Record<string, string>
    const reply = await site.handle({
      api,
      method,
      token: String(data.token || token || 'sample-token'),
      language,
      data: { ...query, ...data },
      files,
    })
    if (reply === undefined) throw new TypeError('The connection was lost')
    return reply instanceof Response ? reply : Response.json(reply)
  }

  class UploadRequest {
    status = 0
    response = ''
    upload: { onprogress?: (event: object) => void } = {}
    onload?: () => void
    onerror?: () => void
    private address = ''

    abort() {}

    open(_method: string, address: string) {
      this.address = address
    }

    async send(body: FormData) {
      this.upload.onprogress?.({ lengthComputable: true, loaded: 333, total: 1000 })
      try {
        const reply = await fetchFromSite(this.address, { method: 'POST', body })
        this.response = await reply.text()
        this.status = reply.status
        this.onload?.()
      } catch {
        this.onerror?.()
      }
    }
  }

  vi.stubGlobal('fetch', vi.fn(fetchFromSite))
  vi.stubGlobal('XMLHttpRequest', UploadRequest)
  onTestFinished(() => void vi.unstubAllGlobals())
  return site
}

/**
 * Replaces the app's dialogs by mocks until the test ends. They close at once, answer questions with "OK", and record what
 * the dialogs said.
 *
 *     const { alert, ask } = mockDialogs()
 *     ask.mockResolvedValueOnce(false)
 */
export function mockDialogs() {
  const dialogs = {
    alert: vi.spyOn($modal, 'alert').mockResolvedValue(),
    toast: vi.spyOn($modal, 'toast').mockResolvedValue(),
    ask: vi.spyOn($modal, 'ask').mockResolvedValue(true),
    confirm: vi.spyOn($modal, 'confirm').mockResolvedValue(1),
  }
  onTestFinished(() => Object.values(dialogs).forEach(dialog => dialog.mockRestore()))
  return dialogs
}

/** Ends the app as the phone would do: what is still running no longer sends or stores anything. */
export async function stopApp(): Promise<void> {
  const { device } = await import('@/global/device/state')
  const { storage } = await import('@/global/device/storage')
  device.isOnline = false
  storage.close()
}

/**
 * Stops the app and loads a part of it anew, together with all that it uses. Signs a member in, by default the sample member.
 * The returned `mockDialogs` is for the new app's dialogs.
 *
 *     const { Habits, mockDialogs } = await restart(() => import('@/module/habit/habits'))
 */
export async function restart<T extends object>(load: () => Promise<T>, iUserId = 1) {
  await stopApp()
  vi.resetModules()
  const loaded = await load()
  const { mockDialogs } = await import('./testing')
  const { startSession } = await import('@/global/session/session')
  startSession({ token: 'sample-token', iUserId })
  return { ...loaded, mockDialogs }
}

function readForm(form: FormData) {
  const data: Record<string, any> = {}
  const files = []
  for (const [field, value] of form) {
    if (typeof value === 'string') data[field] = value
    else files.push({ field, name: value.name, type: value.type, url: `/picture/${value.name}.svg` })
  }
  return { data, files }
}
