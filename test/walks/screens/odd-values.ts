/** Values that replace the expected ones in responses. */
const values = [7, null, false, { a: 1 }, '', true, ['x'], -5, 'text', 1e21]

/**
 * Replaces values in a response, in order to test that the app can cope with unexpected ones. Also adds two entries that
 * aren't rows to every list. The last row of a list stays correct, and each of the others gets different wrong values. Ids
 * are kept, so that items can be opened.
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
