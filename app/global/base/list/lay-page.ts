/**
 * Puts a page that was read again, `fresh`, in the place of the rows that it had brought `before`: new ones come
 * between them, deleted ones go. The rows of all other pages stay.
 */
export function layPage<T>(items: T[], before: T[], fresh: T[]): T[] {
  const isFresh = has(fresh)
  const wasHere = has(before)
  const last = before.findLastIndex(isFresh)
  const end = last < 0 ? fresh.length : fresh.indexOf(before[last]!)
  // Where nothing of the page is left, what stood behind it has moved up.
  const hasMovedUp = has(last < 0 ? items.slice(items.indexOf(before.at(-1)!) + 1) : [])
  // Each new row pushes an old one on to the next page, unless a deleted one has made room for it. What was pushed
  // stays.
  const come = fresh.slice(0, end).filter(item => !wasHere(item) && !hasMovedUp(item)).length
  const gone = before.slice(0, last + 1).filter(item => !isFresh(item)).length
  const isPushed = has(before.slice(last + 1).slice(0, Math.max(come - gone, 0)))
  const stays = (item: T) => !isFresh(item) && (!wasHere(item) || isPushed(item))
  // Pages may overlap after others have written: then the last one has laid these rows already.
  const start = Math.max(items.findIndex(before.length ? wasHere : isFresh), 0)
  return [...items.slice(0, start).filter(stays), ...fresh, ...items.slice(start).filter(stays)]
}

function has<T>(items: T[]) {
  const set = new Set(items)
  return (item: T) => set.has(item)
}
