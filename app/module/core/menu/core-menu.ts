import { shallowRef, watch } from 'vue'
import { readList, type Text } from '@/global/request/values'
import { phrases } from '@/global/language/language'
import { send } from '@/global/request/send'
import { $session, sessionBegins } from '@/global/session/session'
import { $site } from '@/settings/site'

/** A line of the left menu, as the site sends it. For a divider, `type` is "devider". */
export interface SiteLine {
  type?: string
  label?: Text
  path?: string
}

const UPDATE_DELAY = 600_000
const RETRY_DELAY = 30_000

const lines = shallowRef<SiteLine[]>([])
let timer: ReturnType<typeof setTimeout> | undefined
/** Changes with each request. Then the responses to earlier ones are ignored. */
let latestRequest = 0

async function keepMenuUpdated(): Promise<void> {
  clearTimeout(timer)
  const thisRequest = ++latestRequest
  const reply = await send('core/left_nav', undefined, { method: 'get', kind: 'background' })
  if (thisRequest !== latestRequest) return
  if (reply) lines.value = readList(reply)
  timer = setTimeout(keepMenuUpdated, reply ? UPDATE_DELAY : RETRY_DELAY)
}

/** Loads the lines of the left menu from the site, for builds in which the site defines them. */
export const $coreMenu = {
  get: (): SiteLine[] => lines.value,

  start(): void {
    if ($session.isOpen()) void keepMenuUpdated()
    sessionBegins.add(keepMenuUpdated)
    // The site sends the labels in the app's language, so they're loaded again when the language changes.
    watch(phrases, () => $session.isOpen() && keepMenuUpdated())
  },
}

if ($site.hasMenu) $coreMenu.start()
