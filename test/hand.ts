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
      for (const share of [0.2, 0.4, 0.6, 0.8, 1]) {
        fingers.set(finger, { x: x + right * share, y: y + down * share })
        await send('touchMove')
      }
    },
    /** Lifts all fingers. */
    async lift() {
      fingers.clear()
      await send('touchEnd')
    },
    /** Puts one finger on the screen, moves it and lifts it. */
    async drag(x: number, y: number, right: number, down: number) {
      await hand.put(0, x, y)
      await hand.move(0, right, down)
      await hand.lift()
    },
  }
  return hand
}
