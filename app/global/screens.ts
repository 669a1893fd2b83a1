import { type Component, shallowReactive, shallowRef } from 'vue'
import type { English } from '@/global/language/language'
import type { Closable } from '@/global/dialog/overlay'
import type { Stat } from '@/global/session/counters'
import type { HistorySetting } from '@/global/navigation/history'

/** A screen as its package declares it. Its component gets the parameters of the address as props. */
export interface Screen {
  /** "/goal/:iGoalId" has the address "#/app/goal/7". No two screens have the same. */
  path: string
  /**
   * A path with values for its parameters, "/goal/7", for which the stand-in for the site has content. The tests open
   * it.
   */
  sample?: string
  component: () => Promise<{ default: Component }>
  /** More props, for a component that several screens share. */
  props?: Record<string, unknown>
  history?: HistorySetting
  /**
   * Screens with the same `page` are tabs of one page: nothing slides when the member changes from one to the other. If
   * their first parameter is the id of an item, and they share their component, then that stays as long as the id does.
   */
  page?: string
  /** The screen opens only for members to whom the site allows this action. */
  permission?: string
  /** It also opens without a session. */
  signedOut?: boolean
  /** Opening it signs the member out. So no link leads there during a session, because others may have written it. */
  endsSession?: boolean
  /** It's opened with an invitation. A member is told that this is for others. */
  invites?: boolean
}

/** An entry in the left menu. A package's first one is marked on all screens of the package. */
export interface MenuEntry {
  label: English
  icon: string
  address: string
  permission?: string
  /** It stands above those of all packages. */
  isFirst?: boolean
  /** It stands below them, and is never marked. */
  isLast?: boolean
}

/** An icon in the title bar, with the number of new messages, for example. A tap opens their list. */
export interface Counter {
  count: keyof Stat
  label: English
  icon: string
  list: () => Promise<{ default: Closable }>
}

/** An icon beside those, with a number that the package counts by itself. Without a number there is no icon. */
interface Badge {
  label: English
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
  /** Runs once, when the package has loaded. */
  start?: () => void
}

export const packages: Package[] = shallowReactive([])

let loadOthers = async () => {}
let all: Promise<void> | undefined

/** The first screen needs only a few packages. `load` adds the others. */
export const loadLater = (load: () => Promise<void>): void => void (loadOthers = load)

/** Loads all packages, unless they are there already. */
export const loadAllPackages = (): Promise<void> =>
  (all ??= loadOthers().catch(error => {
    all = undefined
    throw error
  }))

export const definePackage = (settings: Package): Package => settings
/** For the screens of a package that has several folders. */
export const defineScreens = (screens: Screen[]): Screen[] => screens

/**
 * Combines what several packages contribute to one of them, such as the headlines of their posts for the feed. Each
 * contribution is a file. These files load when a screen first needs them: until then the function answers nothing, and
 * Vue draws the screen again when they have come.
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
    await loadAllPackages()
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
