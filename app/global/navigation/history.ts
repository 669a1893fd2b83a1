export interface HistoryEntry {
  /** As the router shows it: "/app/…". */
  path: string
  title: string
}

/** What a screen's declaration says of its entry; false: the screen is never returned to. */
export type HistorySetting = false | { title?: string; isRoot?: boolean }

interface Place {
  path: () => string
  go: (path: string) => void
  home: () => string
  exit: () => void
  translate: (title: string) => string
}

const MAX_LENGTH = 3

/** A root and three entries: going back leads through the last screens and then to the root, never along a long trail. */
export class BackStack {
  private entries: HistoryEntry[] = []
  private root?: HistoryEntry

  constructor(private readonly place: Place) {}

  /** Records the current screen. The same address twice in a row is one entry with the newer title. */
  push(title = '', isRoot = false): HistoryEntry[] {
    const path = this.place.path()
    if (isRoot) return this.setRoot(path, title)
    const entry = { path, title: title && this.place.translate(title) }
    if (this.entries.at(-1)?.path === path) this.entries.pop()
    this.entries = [...this.entries, entry].slice(-MAX_LENGTH)
    return this.entries
  }

  back(): void {
    const path = this.place.path()
    const target = this.getPrev().path
    // What is opened records itself again.
    while (this.entries.at(-1)?.path === path) this.entries.pop()
    this.entries.pop()
    if (target !== path) this.place.go(target)
    else this.place.exit()
  }

  /** Leads back to a certain screen, wherever this one was opened from. */
  backTo(path: string): void {
    this.splice()
    this.place.go(path)
  }

  /** The entry that `back` would open. */
  getPrev(): HistoryEntry {
    const path = this.place.path()
    return this.entries.findLast(entry => entry.path !== path) ?? this.getRoot()
  }

  /** False on the last screen: going back leaves the app. */
  hasPrev(): boolean {
    return this.getPrev().path !== this.place.path()
  }

  /** Whether going back can end there. */
  leadsTo(path: string): boolean {
    return [...this.entries, this.getRoot()].some(entry => entry.path === path)
  }

  splice(path = this.place.path()): HistoryEntry[] {
    this.entries = this.entries.filter(entry => entry.path !== path)
    return this.entries
  }

  getLevel(): number {
    return this.entries.length
  }

  setRoot(path = this.place.path(), title = ''): HistoryEntry[] {
    this.root = { path, title: title && this.place.translate(title) }
    this.entries = []
    return this.entries
  }

  getRoot(): HistoryEntry {
    return this.root ?? { path: '/' + this.place.home(), title: '' }
  }

  reset(): void {
    this.root = undefined
    this.entries = []
  }
}
