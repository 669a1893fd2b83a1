import type { Page } from 'playwright-core'

/** Returns fingers that touch the screen. Each has a number, and moves on its own. */
export async function openHand(page: Page) {
  const tools = await page.context().newCDPSession(page)
  const fingers = new Map<number, { x: number; y: number }>()
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd') =>
    tools.send('Input.dispatchTouchEvent', { type, touchPoints: [...fingers].map(([id, place]) => ({ id, ...place })) })

  const hand = {
    async put(finger: number, x: number, y: number) {
      fingers.set(finger, { x, y })
      await send('touchStart')
    },
    async move(finger: number, right: number, down: number) {
      const { x, y } = fingers.get(finger)!
      const steps = Math.ceil(Math.hypot(right, down) / 15)
      for (let step = 1; step <= steps; step++) {
        fingers.set(finger, { x: x + (right * step) / steps, y: y + (down * step) / steps })
        await send('touchMove')
      }
    },
    async lift(finger: number) {
      fingers.delete(finger)
      // While another finger stays on the screen, the browser expects a move that lacks the lifted one.
      await send(fingers.size ? 'touchMove' : 'touchEnd')
    },
    /** Puts one finger on the screen, moves it and lifts it. */
    async drag(x: number, y: number, right: number, down: number) {
      await hand.put(0, x, y)
      await hand.move(0, right, down)
      await hand.lift(0)
    },
  }
  return hand
}
