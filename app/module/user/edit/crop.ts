/** The square that chooses a part of a picture, in pixels of the screen, from the picture's upper left corner. */
export interface Square {
  x: number
  y: number
  size: number
}

/** Returns the square that is selected at first: in the middle of a picture that has this size on the screen. */
export function getInitialSquare(width: number, height: number): Square {
  const size = Math.min(100, width, height)
  return { x: (width - size) / 2, y: (height - size) / 2, size }
}

export const getMinSquareSize = (width: number, height: number): number => Math.min(48, width, height)

const clamp = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high))

export function moveSquare({ x, y, size }: Square, dx: number, dy: number, width: number, height: number): Square {
  return { x: clamp(x + dx, 0, width - size), y: clamp(y + dy, 0, height - size), size }
}

/** Pulls the lower right corner; the upper left one stays. */
export function resizeSquare({ x, y, size }: Square, by: number, width: number, height: number): Square {
  const maxSize = Math.min(width - x, height - y)
  const minSize = Math.min(getMinSquareSize(width, height), maxSize)
  return { x, y, size: clamp(size + by, minSize, maxSize) }
}

/** The square around the same part of the picture after the picture has become `by` times as large. */
export const scaleSquare = ({ x, y, size }: Square, by: number): Square => ({ x: x * by, y: y * by, size: size * by })

/** The square as the site takes it: "left:top:width:height". */
export const toCoordinates = ({ x, y, size }: Square): string => (size > 0 ? [x, y, size, size].join(':') : '')
