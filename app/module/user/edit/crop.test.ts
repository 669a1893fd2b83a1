import { expect, it } from 'vitest'
import { getMinSquareSize, moveSquare, resizeSquare, getInitialSquare, toCoordinates } from './crop'

it.each([
  [300, 400, { x: 100, y: 150, size: 100 }, 48],
  [80, 300, { x: 0, y: 110, size: 80 }, 48],
  [300, 80, { x: 110, y: 0, size: 80 }, 48],
  [40, 200, { x: 0, y: 80, size: 40 }, 40],
  [335, 447, { x: 117.5, y: 173.5, size: 100 }, 48],
])('a picture of %i by %i starts with its own square', (width, height, square, least) => {
  expect(getInitialSquare(width, height)).toEqual(square)
  expect(getMinSquareSize(width, height)).toBe(least)
})

it('keeps the square inside the picture', () => {
  const square = getInitialSquare(300, 400)
  expect(moveSquare(square, 999, -999, 300, 400)).toEqual({ x: 200, y: 0, size: 100 })
  expect(resizeSquare(square, 999, 300, 400)).toEqual({ x: 100, y: 150, size: 200 })
  expect(resizeSquare(square, -999, 300, 400)).toEqual({ x: 100, y: 150, size: 48 })
  expect(toCoordinates({ x: 117.5, y: 0, size: 50 })).toBe('117.5:0:50:50')
  expect(toCoordinates({ x: 0, y: 0, size: 0 })).toBe('')
})
