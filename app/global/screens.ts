import { type Component, shallowReactive, shallowRef } from 'vue'
import type { Closable } from '@/global/dialog/overlay'
import type { Stat } from '@/global/session/counters'
import type { HistorySetting } from '@/global/navigation/history'

/** One screen as its package declares it. The values in its address reach the component as props. */
export interface Screen {
  /** The address has a name as well: "app." and this one. */
  name: string
  /** Below "/app": "/goal/:iGoalId". */
  path: string
  /**
   * This screen with something to see, "/goal/7". Needed where the path has parameters: the tests open every screen, in
   * the stand-in for the site.
   */
  sample?: string
  component: () => Promise<{ default: Component }>
  /** For a component that serves several screens. */
  props?: Record<string, unknown>
  history?: HistorySetting
  /**
   * The name that the tabs of one page share: nothing slides when they change. Where their addresses begin with an item's
   * id and their component is the same, it stays as long as the id does.
   */
  page?: string
  /** The site must allow this action, or the screen isn't opened. */
  permission?: string
  /** Can be opened without a session. */
  signedOut?: boolean
  /** An app that starts there signs the member out. During a session no address leads there: it may be anybody's. */
  endsSession?: boolean
}

/** A package's line in the left menu. The first one is marked on all screens of the package. */
export interface MenuEntry {
  label: string
  icon: string
  address: string
  permission?: string
  /** Stands above the lines of all packages. */
  isFirst?: boolean
  /** Stands below them, and isn't marked. */
  isLast?: boolean
}

/** An icon with the number of what is new, and the list that a tap on it opens. The list gets a prop `close`. */
export interface Counter {
  count: keyof Stat
  label: string
  icon: string
  list: () => Promise<{ default: Closable }>
}

/** A number that the package counts by itself. It stands beside the others while there is one, be it 0. */
interface Badge {
  label: string
  icon: string
  count: () => number | undefined
  run: () => void
}

export interface Package {
  name: string
  screens?: Screen[]
  menu?: MenuEntry[]
  counter?: Counter
  badge?: Badge
  /** What the package registers with others, run once when the app starts. */
  start?: () => void
}

export const packages: Package[] = shallowReactive([])

let bring = async () => {}
let all: Promise<void> | undefined

/** The first page does without most packages: tells how to bring them. */
export const comeLater = (load: typeof bring): void => void (bring = load)

/** Ends once every package is there. */
export const allPackages = (): Promise<void> =>
  (all ??= bring().catch(error => {
    all = undefined
    throw error
  }))

export const definePackage = (settings: Package): Package => settings

/**
 * Reads what the packages bring to one of them, each in a file of its own. They load together when somebody first asks;
 * until then there is nothing.
 *
 *     export const getTables = gather(({ feed }) => feed, (files: FeedTables[]) => …)
 */
export function gather<T, Result>(
  find: (settings: Package) => (() => Promise<{ default: T }>) | undefined,
  combine: (files: T[]) => Result,
): () => Result | undefined {
  const found = shallowRef<Result>()
  let loading: Promise<void> | undefined
  const load = async () => {
    await allPackages()
    const files = await Promise.all(packages.flatMap(settings => find(settings)?.() ?? []))
    found.value = combine(files.map(file => file.default))
  }
  return () => {
    loading ??= load().catch(error => {
      loading = undefined
      console.error(error)
    })
    return found.value
  }
}
