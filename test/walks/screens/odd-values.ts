/** Values that replace the expected ones in responses. */
const values = [7, null, false, { a: 1 }, '', true, ['x'], -5, 'text', 1e21]

/**
 * Returns a copy of a response with wrong values, in order to test that the app can cope with them. Each row of the
 * response gets different ones, except the last row, which keeps its own. Ids stay correct, so that the tests can open
 * the items. Every list also begins with `null` and `[]`, which aren't rows.
 */
export function withOddValues(reply: unknown, field = '', row?: number): unknown {
  const value = values[(sum(field) + (row ?? 0)) % values.length]
  const isSpoilt = row !== undefined && !/id$/i.test(field)
  if (Array.isArray(reply)) {
    if (isSpoilt && !value) return value
    return [null, [], ...reply.map((entry, i) => withOddValues(entry, '', i < reply.length - 1 ? i : row))]
  }
  if (reply === null || typeof reply !== 'object') return isSpoilt ? value : reply
  if (isSpoilt && field && !value) return value
  return Object.fromEntries(Object.entries(reply).map(([name, part]) => [name, withOddValues(part, name, row)]))
}

const sum = (field: string) => Array.from(field).reduce((sum, letter) => sum + letter.charCodeAt(0), 0)
