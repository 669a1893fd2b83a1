import { watch } from 'vue'
import { $menu } from '@/global/navigation/menu'
import { router } from '@/global/navigation/router'
import { hasChangedSince, tick } from '@/global/request/changes'

/** Nobody means what has been there for so few milliseconds. */
const MOMENT = 300
/** A thumb that taps twice doesn't hit the same pixel. */
const NEAR = 30

/** Where a finger went down, and what it met there. */
interface Touched {
  x: number
  y: number
  time: number
  element: Element | null
  text: string
  /** Its place among what was sent to the site. */
  tick: number
}

let finger: Touched | undefined
let tapped: Touched | undefined
/** When a screen, a sheet or a menu last came or went, or a screen got its content. */
let changed = 0

const meet = (x: number, y: number) => {
  const element = document.elementFromPoint(x, y)
  const control = element?.closest('a, button, label, ion-toggle')
  // "Follow" that now says "Unfollow" isn't the same any more.
  const states = [...(control?.attributes ?? [])].filter(({ name }) => name.startsWith('aria-'))
  return { element: control ?? element, text: [control?.textContent, ...states.map(({ value }) => value)].join() }
}

/** What was met there is something else by now, or has just done its work. */
function isOver({ x, y, element, text, tick }: Touched) {
  const now = meet(x, y)
  return now.element !== element || now.text !== text || hasChangedSince(tick)
}

function isStray({ x, y, time }: Touched) {
  const isAgain = tapped && Math.hypot(x - tapped.x, y - tapped.y) < NEAR
  return (
    (isAgain && time - Math.max(tapped!.time, changed) < MOMENT && isOver(tapped!)) ||
    (time < changed && isOver(finger!))
  )
}

/** Something else lies under the finger. Until it has been drawn, nobody has seen it. */
export function noteChange(): void {
  changed = Infinity
  requestAnimationFrame(() => requestAnimationFrame(() => (changed = performance.now())))
}

/**
 * A tap does one thing. The second of two quick ones, and one that was under way while a screen came up, would hit
 * whatever lies there by now.
 */
export function dropStrayTaps(): void {
  router.afterEach(noteChange)
  watch(() => $menu.opened, noteChange)
  for (const kind of ['Modal', 'ActionSheet', 'Alert', 'Popover', 'Loading']) {
    for (const phase of ['WillPresent', 'WillDismiss', 'DidDismiss'])
      document.addEventListener(`ion${kind}${phase}`, noteChange)
  }
  window.addEventListener(
    'pointerdown',
    ({ isPrimary, clientX: x, clientY: y, timeStamp: time }) => {
      if (isPrimary) finger = { x, y, time, tick: tick(), ...meet(x, y) }
    },
    true,
  )
  // Pressing the mouse moves the focus, and a tap does as well.
  for (const name of ['mousedown', 'click'] as const) window.addEventListener(name, filter, true)
}

function filter(event: MouseEvent) {
  // The keyboard and scripts click without a finger.
  if (!finger || !event.detail) return
  if (isStray(finger)) {
    event.preventDefault()
    event.stopImmediatePropagation()
  } else if (event.type === 'click') tapped = { ...finger, time: event.timeStamp }
}
