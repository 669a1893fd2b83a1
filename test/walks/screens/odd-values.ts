/** What the site may send in the place of anything else. */
const values = [7, null, false, { a: 1 }, '', true, ['x'], -5, 'text', 1e21]

/**
 * Spoils the rows of every list in a reply but the last one, each in another way, and puts two before them that are none.
 * Only ids stay, or nothing could be opened.
 */
export function spoil(reply: unknown, field = '', row?: number): unknown {
  const value = values[(sum(field) + (row ?? 0)) % values.length]
  const isSpoilt = row !== undefined && !/id$/i.test(field)
  if (Array.isArray(reply)) {
    if (isSpoilt && !value) return value
    return [null, [], ...reply.map((entry, i) => spoil(entry, '', i < reply.length - 1 ? i : row))]
  }
  if (reply === null || typeof reply !== 'object') return isSpoilt ? value : reply
  if (isSpoilt && field && !value) return value
  return Object.fromEntries(Object.entries(reply).map(([name, part]) => [name, spoil(part, name, row)]))
}

const sum = (field: string) => Array.from(field).reduce((sum, letter) => sum + letter.charCodeAt(0), 0)
