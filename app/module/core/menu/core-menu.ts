import { shallowRef, watch } from 'vue'
import { readList, type Text } from '@/global/request/values'
import { phrases } from '@/global/language/language'
import { send } from '@/global/request/send'
import { $session, sessionBegins, sessionEnds } from '@/global/session/session'
import { $site } from '@/settings/site'

/** A line of the left menu as the site describes it, or a "devider" between two of them. */
export interface SiteLine {
  type?: string
  label?: Text
  path?: string
}

const UPDATE_DELAY = 600_000
const ERROR_DELAY = 30_000

const storage = shallowRef<SiteLine[]>([])
let timer: ReturnType<typeof setTimeout> | undefined
/** Goes up with each request, and when the session ends. Only the answer to the last one counts. */
let asked = 0

async function update(): Promise<void> {
  clearTimeout(timer)
  const number = ++asked
  const reply = await send('core/left_nav', undefined, { method: 'get', kind: 'poll' })
  if (number !== asked) return
  if (reply) storage.value = readList(reply)
  timer = setTimeout(update, reply ? UPDATE_DELAY : ERROR_DELAY)
}

function stop() {
  clearTimeout(timer)
  asked++
  storage.value = []
}

/** The site's menu, for builds that take it. */
export const $coreMenu = {
  get: (): SiteLine[] => storage.value,

  start(): void {
    if ($session.isOpen()) void update()
    sessionBegins.add(update)
    sessionEnds.add(stop)
    // Its labels come in the language of the app.
    watch(phrases, () => $session.isOpen() && update())
  },
}

if ($site.hasMenu) $coreMenu.start()
