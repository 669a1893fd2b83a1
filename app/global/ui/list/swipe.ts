interface Point {
  x: number
  y: number
  /** Milliseconds. */
  time: number
}

/** In pixels: once a row has been dragged this far, the mark behind it takes on the colour of its action. */
const FAR = 90
/** In pixels: the width of the largest phones. */
export const LARGE_PHONE = 440
/** In pixels: a shorter move is a tap with an unsteady finger. */
const TREMBLE = 10
/** In milliseconds: only the moves of this last moment count for the speed at which a row is let go. */
const RECENT = 100
/** In milliseconds: for how long a row that is let go would keep its speed. */
const GLIDE = 150

/** In milliseconds: if a row has appeared more recently, the member can't have meant to swipe it. */
const MOMENT = 200
/** In pixels: flicks that are closer together are in the same place. */
const NEAR = 30

/** Where a finger last swiped a row, and when that row came back or the next one took its place. */
let lastSwipe: Point | undefined
export function recordSwipe({ x, y }: Point): void {
  lastSwipe = { x, y, time: performance.now() }
}

/**
 * Returns true if a flick follows the last one in the same place so soon that it must be accidental. It would swipe
 * the next row, or undo the first swipe.
 */
export const isAccidentalRepeat = (flick: Point): boolean =>
  !!lastSwipe && Math.abs(flick.y - lastSwipe.y) < NEAR && flick.time - lastSwipe.time < MOMENT

/** Returns true if a row or menu that is let go would glide past a quarter of its way, which completes the swipe. */
export const completesSwipe = (offset: number, speed: number, fullDistance: number): boolean =>
  offset + speed * GLIDE > fullDistance / 4

/**
 * Returns true if a row that is let go was swiped far enough. On a phone, that's a quarter of the screen. On a tablet, a
 * quarter would be half of the row, so there it's enough if the mark behind the row is coloured.
 */
export const completesRowSwipe = (offset: number, speed: number): boolean =>
  completesSwipe(offset, speed, innerWidth > LARGE_PHONE ? FAR * 4 : innerWidth)

/** Follows a finger that drags a row to the right. A move that starts in any other direction ends the drag. */
export class Drag {
  /** How far to the right the row has been dragged, in pixels. */
  offset = 0
  /** True once the finger has moved far enough to drag the row. */
  isHeld = false
  private trail: Point[]

  constructor(readonly start: Point) {
    this.trail = [start]
  }

  get isFar(): boolean {
    return this.offset > FAR
  }

  /** Returns false if this move ends the drag. */
  moveTo(to: Point): boolean {
    const x = to.x - this.start.x
    const y = Math.abs(to.y - this.start.y)
    if (!this.isHeld) {
      const isTrembling = Math.max(Math.abs(x), y) < TREMBLE
      if (isTrembling) return true
      const goesRight = x > y
      if (!goesRight) return false
    }
    this.isHeld = true
    this.offset = Math.max(x, 0)
    this.trail = [...this.trail.filter(({ time }) => to.time - time < RECENT), to]
    const isLeftOfStart = x < 0
    return !isLeftOfStart
  }

  /** In pixels per millisecond. It's 0 if the finger rested before it was lifted. */
  getSpeed(releasedAt: number): number {
    const first = this.trail.find(point => releasedAt - point.time < RECENT)
    if (!first || releasedAt <= first.time) return 0
    return (this.trail.at(-1)!.x - first.x) / (releasedAt - first.time)
  }
}

/**
 * For `touchstart`: keeps the browser from handling a touch that moves sideways. Otherwise Chromium takes a quick swipe
 * for a fling, and ignores the next tap, because that only stops the fling.
 */
export function preventSidewaysFling(event: TouchEvent): void {
  const { clientX: startX, clientY: startY } = event.touches[0]!
  // Listens on the touched element, because the document gets no more events once that is removed. `stopListening` wouldn't run
  // then, and the next touch would be blocked.
  const touched = event.target!
  const listening = new AbortController()
  const { signal } = listening
  const stopListening = () => listening.abort()
  /** Whether the first move was sideways. The later ones don't matter. */
  let isSideways: boolean | undefined
  const blockSidewaysTouch = (move: TouchEvent) => {
    const { clientX, clientY } = move.touches[0]!
    isSideways ??= Math.abs(clientX - startX) > Math.abs(clientY - startY)
    if (isSideways) move.preventDefault()
    else stopListening()
  }
  touched.addEventListener('touchmove', blockSidewaysTouch as EventListener, { signal, passive: false })
  touched.addEventListener('touchend', stopListening, { signal })
  touched.addEventListener('touchcancel', stopListening, { signal })
}
