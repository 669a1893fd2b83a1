/** What the device refuses to store because its memory is full or locked. It's kept here until the app ends. */
const held = new Map<string, string>()

function attempt<T>(run: () => T): T | undefined {
  try {
    return run()
  } catch {
    return undefined
  }
}

/**
 * What the device remembers between two starts of the app. Records are stored as JSON. An unreadable one counts as
 * missing.
 */
export const storage = {
  /** "null" and "undefined" count as missing: they are stored when somebody turns nothing into a text. */
  get(key: string): string | null {
    const value = held.get(key) ?? attempt(() => localStorage.getItem(key))
    return value === undefined || value === 'null' || value === 'undefined' ? null : value
  },
  /** Answers whether there was room for it. */
  set(key: string, value: string): boolean {
    held.delete(key)
    try {
      localStorage.setItem(key, value)
      return true
    } catch {
      // Without this, the next start would find the older value, beside newer ones that there was room for.
      storage.remove(key)
      held.set(key, value)
      return false
    }
  },
  remove(key: string): void {
    held.delete(key)
    attempt(() => localStorage.removeItem(key))
  },
  clear(): void {
    held.clear()
    attempt(() => localStorage.clear())
  },
  getRecord<T extends object>(key: string): T | undefined {
    const value = attempt(() => JSON.parse(storage.get(key) ?? 'null'))
    return value !== null && typeof value === 'object' ? value : undefined
  },
  setRecord(key: string, value: object): boolean {
    return storage.set(key, JSON.stringify(value))
  },
}
