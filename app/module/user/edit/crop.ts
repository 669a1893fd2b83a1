/** A square on a shown picture, in the picture's displayed pixels. */
export interface Square {
  x: number
  y: number
  size: number
}

/** The square that a picture of this displayed size starts with. */
export function startSquare(width: number, height: number): Square {
  const size = width > 100 && height > 100 ? 100 : Math.min(width, height)
  return { x: (width - size) / 2, y: (height - size) / 2, size }
}

export const minimumSide = (width: number, height: number): number => Math.min(48, width, height)

const within = (value: number, low: number, high: number) => Math.max(low, Math.min(value, high))

export function moveSquare({ x, y, size }: Square, dx: number, dy: number, width: number, height: number): Square {
  return { x: within(x + dx, 0, width - size), y: within(y + dy, 0, height - size), size }
}

/** Pulls the lower right corner; the upper left one stays. */
export function resizeSquare({ x, y, size }: Square, by: number, width: number, height: number): Square {
  return {
    x,
    y,
    size: within(
      size + by,
      Math.min(minimumSide(width, height), width - x, height - y),
      Math.min(width - x, height - y),
    ),
  }
}

/** The same part of the picture, now that it's shown `by` times as large. */
export const scaleSquare = ({ x, y, size }: Square, by: number): Square => ({ x: x * by, y: y * by, size: size * by })

/** What the site cuts out: left, top, width and height. */
export const toCoordinates = ({ x, y, size }: Square): string => (size > 0 ? [x, y, size, size].join(':') : '')
