import type { English } from '@/global/language/language'
interface HistoryEntry {
  /** "/app/…" */
  path: string
  title: string
  /** What the screen itself showed as its title. */
  name?: string
  /** One of the `visits` in `while-open.ts`. */
  visit: number
}

/** How a screen is recorded. False: no way back leads to it. */
export type HistorySetting = false | { title?: English; isRoot?: boolean }

/** What the stack needs to know of the app, and to do in it. */
interface Place {
  path: () => string
  go: (path: string) => void
  home: () => string
  exit: () => void
  translate: (title: English) => string
}

const MAX_LENGTH = 3

/**
 * The screens to which going back leads: at most the last three, and then the root, which leaves the app. So the way
 * back is short, and never leads forward into a screen that the member has gone back from.
 */
export class BackStack {
  /** The visit that is open. */
  visit = 0
  private visits = 0
  private entries: HistoryEntry[] = []
  private root?: HistoryEntry

  constructor(private readonly place: Place) {}

  /** A screen is opened anew. */
  startVisit(): void {
    this.visit = ++this.visits
  }

  /**
   * The member comes back to a screen: its visit goes on, and those that have begun since are over. Answers whether it
   * was recorded.
   */
  returnTo(path: string): boolean {
    const last = this.entries.findLastIndex(entry => entry.path === path)
    const isRoot = last < 0 && path === this.getRoot().path
    const entry = isRoot ? this.root : this.entries[last]
    if (entry) this.visit = entry.visit
    else this.startVisit()
    if (entry || isRoot) this.entries = this.entries.slice(0, last + 1)
    return !!entry
  }

  /** The open one first, then those to which a way back leads. */
  getVisits(): number[] {
    return [this.visit, ...[this.root, ...this.entries].flatMap(entry => entry?.visit ?? [])]
  }

  /** Records the open screen. The same address twice in a row is one entry, with the newer title. */
  push(title?: English, isRoot = false): HistoryEntry[] {
    const path = this.place.path()
    if (isRoot) return this.setRoot(path, title)
    const entry = { path, title: title ? this.place.translate(title) : '', visit: this.visit }
    if (this.entries.at(-1)?.path === path) this.entries.pop()
    this.entries = [...this.entries, entry].slice(-MAX_LENGTH)
    return this.entries
  }

  back(): void {
    const { path } = this.getPrev()
    if (path !== this.place.path()) this.place.go(path)
    else this.place.exit()
  }

  /** Leads to a certain screen, wherever this one was opened from. No way back leads here any more. */
  backTo(path: string): void {
    this.splice()
    this.place.go(path)
  }

  /** The entry that `back` would open. */
  getPrev(path = this.place.path()): Omit<HistoryEntry, 'visit'> {
    return this.entries.findLast(entry => entry.path !== path) ?? this.getRoot()
  }

  /** Where `back` leads, in words. Nothing on the last screen. */
  getPrevTitle(): string {
    const { title, name = '' } = this.getPrev()
    return this.hasPrev() ? title || name : ''
  }

  /** The open screen is about to close, and has had this title. */
  setShownTitle(name: string): void {
    for (const entry of [this.root, ...this.entries]) if (entry?.visit === this.visit) entry.name = name
  }

  /** False on the last screen: going back leaves the app. */
  hasPrev(path = this.place.path()): boolean {
    return this.getPrev(path).path !== path
  }

  /** From now on no way back leads to this screen. */
  splice(path = this.place.path()): HistoryEntry[] {
    this.entries = this.entries.filter(entry => entry.path !== path)
    return this.entries
  }

  /** Nor if it's the root. */
  forget(path: string): void {
    this.splice(path)
    if (this.root?.path === path) this.root = undefined
  }

  setRoot(path = this.place.path(), title?: English): HistoryEntry[] {
    this.root = { path, title: title ? this.place.translate(title) : '', visit: this.visit }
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
