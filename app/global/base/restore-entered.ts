import { storage } from '@/global/device/storage'
import { router } from '@/global/navigation/router'
import { $session, sessionEnds } from '@/global/session/session'

/*
 * A phone may end the app while another one is open, such as the camera. What the member was entering then is there
 * again when they open that screen the next time: texts, and what they chose in lists and check boxes.
 */

type Box = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement

interface Entry {
  screen: string
  /** Tells the boxes of one screen apart. */
  name: string
  /** What the box held before. If it holds something else by now, it's about another thing. */
  before: string
  now: string
}

const KEY = 'entered'
const TICKS = '[type=checkbox], [type=radio]'
const TEXTS = ':not([type]), [type=text], [type=email], [type=url], [type=tel], [type=number]'
const BOXES = `textarea, select, input:is(${TEXTS}, ${TICKS})`

const starts = new WeakMap<Element, string>()
/** Those of the last run that haven't been put back yet. */
let left: Entry[] = []

const findBoxes = () => [...document.querySelectorAll<Box>(BOXES)]
const read = (box: Box) => (box.matches(TICKS) ? String((box as HTMLInputElement).checked) : box.value)

function write(box: Box, value: string) {
  if (box.matches(TICKS)) (box as HTMLInputElement).checked = value === 'true'
  else box.value = value
  for (const type of ['input', 'change']) box.dispatchEvent(new Event(type, { bubbles: true }))
}

/** The ids that Vue makes differ from run to run. */
const getFormId = ({ form }: Box) => form?.id.replace(/^v-.*/, '') ?? ''
const getName = (box: Box) =>
  [getFormId(box), box.labels?.[0]?.textContent, box.ariaLabel, box.getAttribute('placeholder')].join()

/** A window may be about another thing the next time, unless its form has an id, or the text tells that began in it. */
const isKnown = (box: Box, before: string) =>
  !box.closest('ion-modal') || !!getFormId(box) || (box.matches('textarea') && !!before)

function save(): void {
  if (!$session.isOpen()) return
  const screen = router.currentRoute.value.fullPath
  const entered = findBoxes().flatMap(box => {
    const now = read(box)
    const before = starts.get(box) ?? now
    return before === now || !isKnown(box, before) ? [] : { screen, name: getName(box), before, now }
  })
  storage.setRecord(KEY, [...left, ...entered])
}

function putBack(): void {
  const screen = router.currentRoute.value.fullPath
  for (const entry of left.filter(entry => entry.screen === screen)) {
    const box = findBoxes().find(box => getName(box) === entry.name && read(box) === entry.before)
    if (!box) continue
    left = left.filter(other => other !== entry)
    starts.set(box, entry.before)
    write(box, entry.now)
  }
}

function noteStart({ target }: Event) {
  const box = (target as Element).closest('label')?.control ?? (target as Element)
  if (box.matches(BOXES) && !starts.has(box)) starts.set(box, read(box as Box))
}

export function restoreEntered(): void {
  left = storage.getRecord<Entry[]>(KEY) ?? []
  storage.remove(KEY)
  if (left.length) new MutationObserver(putBack).observe(document.body, { childList: true, subtree: true })
  sessionEnds.add(() => void (left = []))
  // A tap on a check box doesn't give it the focus everywhere.
  for (const type of ['focusin', 'pointerdown']) document.addEventListener(type, noteStart, true)
  // Once the app is back, all is there: it may be sent, and must not come again then.
  document.addEventListener('visibilitychange', () => (document.hidden ? save() : storage.remove(KEY)))
}
