import { type English, t } from '@/global/language/language'

interface HistoryEntry {
  /** "/app/…" */
  path: string
  /** The title from the screen's settings. Without one, `shownTitle` takes its place. */
  title?: English
  shownTitle?: string
  /** The number by which the visit is known. Undefined for the home screen until it's opened for the first time. */
  visit?: number
}

/**
 * How a screen is recorded in the back stack. False: not at all, so going back skips it, as for forms. With `isRoot`, it
 * becomes the root if it was opened from a menu, so going back from there leaves the app.
 */
export type HistorySetting = false | { title?: English; isRoot?: boolean }

/** What the back stack needs from the app. */
interface AppAccess {
  path: () => string
  go: (path: string) => void
  home: () => string
  exit: () => void
}

const MAX_LENGTH = 3

/**
 * The app's own back stack: the last three screens, and below them the root, from which going back leaves the app. So
 * the way back is short, and never leads to a screen that the member has already gone back from.
 */
export class BackStack {
  /** The current visit: each newly opened screen gets the next number, and going back to it continues its visit. */
  visit = 0
  private visitCount = 0
  /** The screens above the root. */
  private entries: HistoryEntry[] = []
  /** The screen that has become the root. As long as there is none, the home screen is the root. */
  private recordedRoot?: HistoryEntry

  constructor(private readonly app: AppAccess) {}

  /** To be called when a screen opens that has no visit to continue. */
  startVisit(): void {
    this.visit = ++this.visitCount
  }

  /**
   * To be called when the member goes back to a screen. Its visit continues, and the screens that were opened since
   * then leave the stack. Returns false if the screen has no visit to continue.
   */
  continueVisit(path: string): boolean {
    const { stack } = this
    const index = stack.findLastIndex(entry => entry.path === path)
    const entry = stack[index]
    if (!entry) return false
    // Without the root, which comes first in `stack`.
    this.entries = stack.slice(1, index + 1)
    if (entry.visit === undefined) return false
    this.visit = entry.visit
    return true
  }

  /** The whole stack, from the root to the last screen. */
  private get stack(): HistoryEntry[] {
    return [this.getRoot(), ...this.entries]
  }

  /** The visits of the open screen and, after it, of all screens on the stack. */
  getVisits(): number[] {
    return [this.visit, ...this.stack.flatMap(({ visit }) => visit ?? [])]
  }

  /**
   * Puts the open screen on the stack, or makes it the root. The same address twice in a row is one entry, with the newer
   * title. Returns the screens above the root, like `splice` and `setRoot`.
   */
  push(title?: English, isRoot = false): HistoryEntry[] {
    const path = this.app.path()
    if (isRoot) return this.setRoot(path, title)
    const entry = { path, title, visit: this.visit }
    if (this.entries.at(-1)?.path === path) this.entries.pop()
    this.entries = [...this.entries, entry].slice(-MAX_LENGTH)
    return this.entries
  }

  /**
   * Puts the open screen on the stack in place of the last ones, as far as they are other tabs of the same page. If going back
   * from them would have left the app, the open screen becomes the root.
   */
  replaceTabs(isTab: (path: string) => boolean, title?: English): void {
    const lastOther = this.entries.findLastIndex(({ path }) => !isTab(path))
    this.entries = this.entries.slice(0, lastOther + 1)
    const wouldLeaveApp = !this.entries.length && isTab(this.getRoot().path)
    this.push(title, wouldLeaveApp)
  }

  /** Goes to the previous screen, or leaves the app if there is none. */
  back(): void {
    const { path } = this.getPrev()
    if (path !== this.app.path()) this.app.go(path)
    else this.app.exit()
  }

  /** Takes the open screen off the stack, and goes to the one at `path`, even if that isn't the previous screen. */
  backTo(path: string): void {
    this.splice()
    this.app.go(path)
  }

  /** The entry that `back` would open. */
  getPrev(path = this.app.path()): HistoryEntry {
    return this.entries.findLast(entry => entry.path !== path) ?? this.getRoot()
  }

  /** The translated title of the screen that `back` would open. Empty if it would leave the app. */
  getPrevTitle(): string {
    if (!this.hasPrev()) return ''
    const { title, shownTitle = '' } = this.getPrev()
    return title ? t(title) : shownTitle
  }

  /** Stores the title that the open screen has shown, also for earlier visits to it. To be called when it closes. */
  setShownTitle(shownTitle: string): void {
    // A visit to a page with tabs has an entry for each of them. The last one is the open tab.
    const openEntry = this.stack.findLast(entry => entry.visit === this.visit)
    for (const entry of this.stack) if (entry.path === openEntry?.path) entry.shownTitle = shownTitle
  }

  /** False if `back` would leave the app. */
  hasPrev(path = this.app.path()): boolean {
    return this.getPrev(path).path !== path
  }

  /** Takes a screen off the stack, unless it's the root. */
  splice(path = this.app.path()): HistoryEntry[] {
    this.entries = this.entries.filter(entry => entry.path !== path)
    return this.entries
  }

  /** Takes a screen off the stack, even if it's the root. */
  removeScreen(path: string): void {
    this.splice(path)
    if (this.recordedRoot?.path === path) this.recordedRoot = undefined
  }

  /** Makes a screen the root, and takes all others off the stack. */
  setRoot(path = this.app.path(), title?: English): HistoryEntry[] {
    this.recordedRoot = { path, title, visit: this.visit }
    this.entries = []
    return this.entries
  }

  getRoot(): HistoryEntry {
    return this.recordedRoot ?? { path: '/' + this.app.home() }
  }

  reset(): void {
    this.recordedRoot = undefined
    this.entries = []
  }
}
