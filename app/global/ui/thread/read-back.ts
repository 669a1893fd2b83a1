/** More than this isn't read at a time to find out what was missed. */
const MOST_PAGES = 5
/** For whoever would lose their place otherwise. */
export const MANY_PAGES = 50

/**
 * Reads older messages before `rows`, the newest ones, until nothing is missing between them and what is known already.
 * `readBefore` answers the page before a message.
 */
export async function readBack<T extends object>(
  rows: T[],
  readBefore: (row: T) => Promise<T[] | undefined>,
  isKnown: (row: T) => boolean,
  most = MOST_PAGES,
): Promise<T[]> {
  for (let pages = 1; rows[0] && pages < most && !isKnown(rows[0]); pages++) {
    const older = await readBefore(rows[0])
    if (!older?.length) break
    rows = [...older, ...rows]
  }
  return rows
}
