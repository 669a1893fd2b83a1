import { expect, it, vi } from 'vitest'
import { Drag, completesRowSwipe, completesSwipe, isAccidentalRepeat, recordSwipe } from './swipe'

it.each([
  { name: 'a quarter of the screen', offset: 100, speed: 0, screen: 400, goes: false },
  { name: 'more than a quarter', offset: 101, speed: 0, screen: 400, goes: true },
  { name: 'the same way on a wide screen', offset: 101, speed: 0, screen: 800, goes: false },
  { name: 'a short throw', offset: 40, speed: 0.6, screen: 400, goes: true },
  { name: 'far, but on the way back', offset: 130, speed: -0.6, screen: 400, goes: false },
])('$name', ({ offset, speed, screen, goes }) => expect(completesSwipe(offset, speed, screen)).toBe(goes))

it.each([
  { name: 'a quarter of a phone', offset: 97, screen: 390, goes: false },
  { name: 'more than a quarter of a phone', offset: 98, screen: 390, goes: true },
  { name: 'until the mark is coloured on a tablet', offset: 91, screen: 1024, goes: true },
  { name: 'not as far on a tablet', offset: 90, screen: 1024, goes: false },
])('swipes a row $name', ({ offset, screen, goes }) => {
  vi.stubGlobal('innerWidth', screen)
  expect(completesRowSwipe(offset, 0)).toBe(goes)
  vi.unstubAllGlobals()
})

// Moves as [x, y], 20 ms apart.
it.each([
  { name: 'a trembling tap', moves: [[9, 2]], goesOn: true, isHeld: false, offset: 0 },
  { name: 'a scroll', moves: [[3, 20]], goesOn: false, isHeld: false, offset: 0 },
  { name: 'a move to the left', moves: [[-20, 0]], goesOn: false, isHeld: false, offset: 0 },
  {
    name: 'a drag',
    moves: [
      [20, 3],
      [91, 60],
    ],
    goesOn: true,
    isHeld: true,
    offset: 91,
  },
  {
    name: 'a drag taken back',
    moves: [
      [95, 0],
      [90, 0],
    ],
    goesOn: true,
    isHeld: true,
    offset: 90,
  },
  {
    name: 'a drag past its start',
    moves: [
      [95, 0],
      [-1, 0],
    ],
    goesOn: false,
    isHeld: true,
    offset: 0,
  },
])('follows $name', ({ moves, goesOn, isHeld, offset }) => {
  const drag = new Drag({ x: 50, y: 50, time: 0 })
  const answers = moves.map(([x, y], i) => drag.moveTo({ x: 50 + x!, y: 50 + y!, time: (i + 1) * 20 }))
  expect(answers.at(-1)).toBe(goesOn)
  expect(drag).toMatchObject({ isHeld, offset, isFar: offset > 90 })
})

it('knows how fast a row was when it was let go', () => {
  const drag = new Drag({ x: 0, y: 0, time: 0 })
  drag.moveTo({ x: 20, y: 0, time: 300 })
  drag.moveTo({ x: 60, y: 0, time: 350 })
  expect(drag.getSpeed(350)).toBeCloseTo(0.8)
  expect(drag.getSpeed(500)).toBe(0)
})

it('ignores further quick flicks at the same place', () => {
  const clock = vi.spyOn(performance, 'now')
  const flick = (x: number, y: number, time: number) => {
    clock.mockReturnValue(time + 30)
    const isSecond = isAccidentalRepeat({ x, y, time })
    if (isSecond) recordSwipe({ x, y, time })
    return isSecond
  }
  expect(flick(0, 100, 0)).toBe(false)
  recordSwipe({ x: 0, y: 100, time: 0 })
  expect(flick(50, 110, 150)).toBe(true)
  expect(flick(0, 170, 160)).toBe(false)
  expect(flick(0, 100, 350)).toBe(true)
  expect(flick(0, 100, 1000)).toBe(false)
  clock.mockRestore()
})
