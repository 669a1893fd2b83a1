/** Values that the device can't store, because its memory is full or locked. They are kept here until the app ends. */
const unstored = new Map<string, string>()

function ignoreErrors<T>(run: () => T): T | undefined {
  try {
    return run()
  } catch {
    return undefined
  }
}

/**
 * Stores texts on the device, where they survive a restart of the app. Records are stored as JSON, and count as missing if
 * they can't be read.
 */
export const storage = {
  /** "null" and "undefined" count as missing, because they are stored when a missing value is turned into a text. */
  get(key: string): string | null {
    const value = unstored.get(key) ?? ignoreErrors(() => localStorage.getItem(key))
    return value === undefined || value === 'null' || value === 'undefined' ? null : value
  },
  /**
   * Returns false if the device couldn't store the value. It's then kept only until the app ends, and the next start finds
   * the old one: without the old record of the member, for example, they would have to sign in again.
   */
  set(key: string, value: string): boolean {
    unstored.delete(key)
    try {
      localStorage.setItem(key, value)
      return true
    } catch {
      unstored.set(key, value)
      return false
    }
  },
  remove(key: string): void {
    unstored.delete(key)
    ignoreErrors(() => localStorage.removeItem(key))
  },
  /** Removes everything but the values with these keys. */
  clear(keptKeys: RegExp): void {
    const stored = ignoreErrors(() => Object.keys(localStorage)) ?? []
    for (const key of [...unstored.keys(), ...stored]) if (!keptKeys.test(key)) storage.remove(key)
  },
  /** From now on, nothing is stored or removed any more. */
  close(): void {
    Object.assign(storage, { set: () => true, remove() {} })
  },
  getRecord<T extends object>(key: string): T | undefined {
    const value = ignoreErrors(() => JSON.parse(storage.get(key) ?? 'null'))
    return value !== null && typeof value === 'object' ? value : undefined
  },
  setRecord(key: string, value: object): boolean {
    return storage.set(key, JSON.stringify(value))
  },
}
