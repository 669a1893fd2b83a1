/** What the device refuses to keep, full or locked as its memory may be. It holds until the app ends. */
const held = new Map<string, string>()

function attempt<T>(run: () => T): T | undefined {
  try {
    return run()
  } catch {
    return undefined
  }
}

/** The device's own small memory. Records are kept as JSON; an unreadable one counts as missing. */
export const storage = {
  /** "null" and "undefined" are what is left where somebody stored nothing as a text. */
  get(key: string): string | null {
    const value = held.get(key) ?? attempt(() => localStorage.getItem(key))
    return value === undefined || value === 'null' || value === 'undefined' ? null : value
  },
  set(key: string, value: string): void {
    held.delete(key)
    try {
      localStorage.setItem(key, value)
    } catch {
      // An older value must not come back at the next start, beside newer ones that found room.
      storage.remove(key)
      held.set(key, value)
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
  setRecord(key: string, value: object): void {
    storage.set(key, JSON.stringify(value))
  },
}
