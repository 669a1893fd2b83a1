/** The device's own small memory. Records are kept as JSON; an unreadable one counts as missing. */
export const storage = {
  get(key: string): string | null {
    return localStorage.getItem(key)
  },
  set(key: string, value: string): void {
    localStorage.setItem(key, value)
  },
  remove(key: string): void {
    localStorage.removeItem(key)
  },
  clear(): void {
    localStorage.clear()
  },
  getRecord<T extends object>(key: string): T | undefined {
    try {
      const value = JSON.parse(localStorage.getItem(key) ?? 'null')
      return value !== null && typeof value === 'object' ? value : undefined
    } catch {
      return undefined
    }
  },
  setRecord(key: string, value: object): void {
    localStorage.setItem(key, JSON.stringify(value))
  },
}
