export interface HistoryEntry {
  /** As the router shows it: "/app/…". */
  path: string
  title: string
  /** Names the visit whose screen stays for the way back. */
  visit: number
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

/**
 * A root and three entries: going back leads through the last screens and then to the root, never along a long trail, nor
 * forward into what one has left.
 */
export class BackStack {
  /** The visit that is open. */
  visit = 0
  private visits = 0
  private entries: HistoryEntry[] = []
  private root?: HistoryEntry

  constructor(private readonly place: Place) {}

  /** For a screen that is opened anew, or one that was interrupted and goes on. */
  startVisit(visit = ++this.visits): void {
    this.visit = visit
  }

  /** For one that is come back to: what was opened since goes, and its visit goes on. */
  returnTo(path: string): void {
    const last = this.entries.findLastIndex(entry => entry.path === path)
    const isRoot = last < 0 && path === this.getRoot().path
    const entry = isRoot ? this.root : this.entries[last]
    if (entry) this.visit = entry.visit
    else this.startVisit()
    if (entry || isRoot) this.entries = this.entries.slice(0, last + 1)
  }

  /** Those that a way back leads to, and the open one. */
  getVisits(): number[] {
    return [this.visit, ...[this.root, ...this.entries].flatMap(entry => entry?.visit ?? [])]
  }

  /** Records the current screen. The same address twice in a row is one entry with the newer title. */
  push(title = '', isRoot = false): HistoryEntry[] {
    const path = this.place.path()
    if (isRoot) return this.setRoot(path, title)
    const entry = { path, title: title && this.place.translate(title), visit: this.visit }
    if (this.entries.at(-1)?.path === path) this.entries.pop()
    this.entries = [...this.entries, entry].slice(-MAX_LENGTH)
    return this.entries
  }

  back(): void {
    const { path } = this.getPrev()
    if (path !== this.place.path()) this.place.go(path)
    else this.place.exit()
  }

  /** Leads back to a certain screen, wherever this one was opened from. */
  backTo(path: string): void {
    this.splice()
    this.place.go(path)
  }

  /** The entry that `back` would open. */
  getPrev(): Omit<HistoryEntry, 'visit'> {
    const path = this.place.path()
    return this.entries.findLast(entry => entry.path !== path) ?? this.getRoot()
  }

  /** False on the last screen: going back leaves the app. */
  hasPrev(): boolean {
    return this.getPrev().path !== this.place.path()
  }

  splice(path = this.place.path()): HistoryEntry[] {
    this.entries = this.entries.filter(entry => entry.path !== path)
    return this.entries
  }

  getLevel(): number {
    return this.entries.length
  }

  setRoot(path = this.place.path(), title = ''): HistoryEntry[] {
    this.root = { path, title: title && this.place.translate(title), visit: this.visit }
    this.entries = []
    return this.entries
  }

  getRoot(): Omit<HistoryEntry, 'visit'> {
    return this.root ?? { path: '/' + this.place.home(), title: '' }
  }

  reset(): void {
    this.root = undefined
    this.entries = []
  }
}
