import { storage } from '@/global/device/storage'
import { router } from '@/global/navigation/router'
import { $session, sessionEnds } from '@/global/session/session'

/*
 * A phone may end the app while another one is open, such as the camera. What the member was typing then is there again
 * when they open that screen the next time.
 */

type TextBox = HTMLInputElement | HTMLTextAreaElement

interface Typed {
  screen: string
  /** Tells the boxes of one screen apart. */
  name: string
  /** What the box held before. If it holds something else by now, it's about another thing. */
  before: string
  text: string
}

const KEY = 'typedTexts'
const BOXES = 'textarea, input:is(:not([type]), [type=text], [type=email], [type=url], [type=tel], [type=number])'

const starts = new WeakMap<EventTarget, string>()
/** Those of the last run that haven't been put back yet. */
let left: Typed[] = []

const findBoxes = () => [...document.querySelectorAll<TextBox>(BOXES)]
/** The ids that Vue makes differ from run to run. */
const getName = ({ form, labels, ariaLabel, placeholder }: TextBox) =>
  [form?.id.replace(/^v-.*/, ''), labels?.[0]?.textContent, ariaLabel, placeholder].join()

function save(): void {
  if (!$session.isOpen()) return
  const screen = router.currentRoute.value.fullPath
  const typed = findBoxes().flatMap(box => {
    const before = starts.get(box) ?? box.value
    return before === box.value ? [] : { screen, name: getName(box), before, text: box.value }
  })
  storage.setRecord(KEY, [...left, ...typed])
}

function putBack(): void {
  const screen = router.currentRoute.value.fullPath
  for (const typed of left.filter(typed => typed.screen === screen)) {
    const box = findBoxes().find(box => getName(box) === typed.name && box.value === typed.before)
    if (!box) continue
    left = left.filter(other => other !== typed)
    starts.set(box, typed.before)
    box.value = typed.text
    box.dispatchEvent(new Event('input', { bubbles: true }))
  }
}

export function startTypedTexts(): void {
  left = storage.getRecord<Typed[]>(KEY) ?? []
  storage.remove(KEY)
  if (left.length) new MutationObserver(putBack).observe(document.body, { childList: true, subtree: true })
  sessionEnds.add(() => void (left = []))
  document.addEventListener('focusin', ({ target }) => {
    if ((target as Element).matches(BOXES) && !starts.has(target!)) starts.set(target!, (target as TextBox).value)
  })
  // Once the app is back, all is there: the text may be sent, and must not come again then.
  document.addEventListener('visibilitychange', () => (document.hidden ? save() : storage.remove(KEY)))
}
