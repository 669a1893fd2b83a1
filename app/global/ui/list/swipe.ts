interface Point {
  x: number
  y: number
  /** Milliseconds. */
  time: number
}

/** From here on the mark behind a row shows what letting go would do. */
const MARKED = 90
/** Smaller moves are a tap that trembled. */
const TREMBLE = 10
/** Only the last moves tell how fast a row is when it's let go. */
const RECENT = 100
/** A row that is let go glides on, for so many milliseconds of its speed. */
const GLIDE = 150

/** Nobody means a row that has been there for so few milliseconds. */
const MOMENT = 200
/** A thumb that flicks twice doesn't hit the same pixel. */
const NEAR = 30

/** Where a finger last swiped a row, and when that row came back or the next one took its place. */
let last: Point | undefined
export const noteSwipe = ({ x, y }: Point): void => void (last = { x, y, time: performance.now() })

/** The second of two quick flicks would do the next thing, or undo the first, and so would a third. */
export function isSecondFlick(flick: Point): boolean {
  const isSlip = !!last && Math.abs(flick.y - last.y) < NEAR && flick.time - last.time < MOMENT
  if (isSlip) noteSwipe(flick)
  return isSlip
}

/** Where the row would come to rest decides, not where the finger left it: past a quarter of the screen it goes. */
export const completesSwipe = (offset: number, speed: number, screen: number): boolean =>
  offset + speed * GLIDE > screen / 4

/** A finger on a row. The row follows it to the right only; every other way belongs to the list. */
export class Drag {
  offset = 0
  isHeld = false
  private trail: Point[]

  constructor(readonly start: Point) {
    this.trail = [start]
  }

  get isMarked(): boolean {
    return this.offset > MARKED
  }

  /** False ends the drag. */
  move(to: Point): boolean {
    const x = to.x - this.start.x
    const y = Math.abs(to.y - this.start.y)
    if (!this.isHeld && Math.max(Math.abs(x), y) < TREMBLE) return true
    if (!this.isHeld && x <= y) return false
    this.isHeld = true
    this.offset = Math.max(x, 0)
    this.trail = [...this.trail.filter(({ time }) => to.time - time < RECENT), to]
    return x >= 0
  }

  /** Pixels a millisecond; a finger that rested before it left has none. */
  speed(time: number): number {
    const first = this.trail.find(point => time - point.time < RECENT)
    return first && time > first.time ? (this.trail.at(-1)!.x - first.x) / (time - first.time) : 0
  }
}

/**
 * Takes the finger that goes down from the browser, if it then moves sideways: in a quick swipe Chromium sees a fling, and
 * in the next tap the one that stops it.
 */
export function blockBrowserSwipe(event: TouchEvent): void {
  const [{ clientX: x, clientY: y }] = event.touches as unknown as [Touch]
  const listening = new AbortController()
  const { signal } = listening
  const stop = () => listening.abort()
  let isOurs: boolean | undefined
  const keep = (move: TouchEvent) => {
    const { clientX, clientY } = move.touches[0]!
    isOurs ??= Math.abs(clientX - x) > Math.abs(clientY - y)
    if (isOurs) move.preventDefault()
    else stop()
  }
  document.addEventListener('touchmove', keep, { signal, passive: false })
  document.addEventListener('touchend', stop, { signal })
  document.addEventListener('touchcancel', stop, { signal })
}
