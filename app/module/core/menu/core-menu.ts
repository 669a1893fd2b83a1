import { shallowRef, watch } from 'vue'
import { readList, type Text } from '@/global/request/values'
import { phrases } from '@/global/language/language'
import { send } from '@/global/request/send'
import { $session, sessionBegins, sessionEnds } from '@/global/session/session'
import { $site } from '@/settings/site'

/** A line of the left menu as the site describes it, or a divider, whose `type` the site spells "devider". */
export interface SiteLine {
  type?: string
  label?: Text
  path?: string
}

const UPDATE_DELAY = 600_000
const ERROR_DELAY = 30_000

const lines = shallowRef<SiteLine[]>([])
let timer: ReturnType<typeof setTimeout> | undefined
/** The number of the latest request. It also goes up when the session ends. Replies to earlier requests are ignored. */
let latest = 0

async function loadMenu(): Promise<void> {
  clearTimeout(timer)
  const number = ++latest
  const reply = await send('core/left_nav', undefined, { method: 'get', kind: 'poll' })
  if (number !== latest) return
  if (reply) lines.value = readList(reply)
  timer = setTimeout(loadMenu, reply ? UPDATE_DELAY : ERROR_DELAY)
}

function stop() {
  clearTimeout(timer)
  latest++
  lines.value = []
}

/** Loads the lines of the left menu from the site, for builds in which the site defines them. */
export const $coreMenu = {
  get: (): SiteLine[] => lines.value,

  start(): void {
    if ($session.isOpen()) void loadMenu()
    sessionBegins.add(loadMenu)
    sessionEnds.add(stop)
    // The site sends the labels in the language of the app, so they're loaded again when that changes.
    watch(phrases, () => $session.isOpen() && loadMenu())
  },
}

if ($site.hasMenu) $coreMenu.start()
