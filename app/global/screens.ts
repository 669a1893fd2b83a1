import { type Component, shallowReactive, shallowRef } from 'vue'
import type { English } from '@/global/language/language'
import type { Closable } from '@/global/dialog/overlay'
import type { Stat } from '@/global/session/counters'
import type { HistorySetting } from '@/global/navigation/history'

/**
 * A screen, as its package declares it. A package is one part of the app, such as blogs or the chat, with a folder in
 * `app/module/`. The screen's component gets the parameters of the address as props.
 */
export interface Screen {
  /** For example "/goal/:iGoalId", which opens at the address "#/app/goal/7". No two screens may have the same path. */
  path: string
  /**
   * A second path with the same parameters, which redirects to the first. The site's notifications may link to "/vtblog/7" in
   * place of "/blog/7". If that screen is open already, it must not open once more.
   */
  alias?: string
  /**
   * An address for the tests, which open each screen: the path with values for its parameters, such as "/goal/7". The
   * stand-in for the site's server, in `site/`, must have content for it.
   */
  sample?: string
  component: () => Promise<{ default: Component }>
  /** More props, for a component that several screens share. */
  props?: Record<string, unknown>
  /** How the screen is recorded in the back stack. With `false`, going back skips it. */
  history?: HistorySetting
  /**
   * Screens with the same `page` are tabs of one page, so there is no slide animation between them. If they also have
   * the same component, and an item's id as their first parameter, they share one instance of that component.
   */
  page?: string
  /** An action such as "video.view". The screen opens only for members who may do that. */
  permission?: string
  /** The screen also opens for people who aren't signed in. */
  signedOut?: boolean
  /**
   * Opening the screen signs the member out. During a session links to it are ignored, because anybody may have written
   * them.
   */
  endsSession?: boolean
  /** Invitations lead to this screen. Whoever opens one while signed in reads that it's for new members. */
  invites?: boolean
}

/** An entry in the left menu. A package's first entry is highlighted on all screens of the package. */
export interface MenuEntry {
  label: English
  icon: string
  address: string
  permission?: string
  /** Placed above the entries of all packages. */
  isFirst?: boolean
  /** Placed below the entries of all packages, and never highlighted. */
  isLast?: boolean
}

/** An icon in the title bar with a number from the server, such as that of new messages. A tap opens `list` in a window. */
export interface Counter {
  stat: keyof Stat
  label: English
  icon: string
  list: () => Promise<{ default: Closable }>
}

/** An icon beside the counters, with a number from the package itself. It's hidden while `getCount` returns undefined. */
interface Badge {
  label: English
  icon: string
  getCount: () => number | undefined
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

/** Loads the packages that the first screen doesn't need. `main.ts` sets this: code in `global/` never imports a package. */
let loadLaterPackages = async () => {}
export const setPackageLoader = (load: () => Promise<void>): void => void (loadLaterPackages = load)

let loadingAll: Promise<void> | undefined

/** Loads the packages that are still missing. If that fails, the next call tries again. */
export const loadAllPackages = (): Promise<void> =>
  (loadingAll ??= loadLaterPackages().catch(error => {
    loadingAll = undefined
    throw error
  }))

export const definePackage = (settings: Package): Package => settings
/** For a package that declares its screens in several files. */
export const defineScreens = (screens: Screen[]): Screen[] => screens

/**
 * Combines what several packages contribute to one of them, such as the headlines of their posts for the feed. Each
 * contribution is a file, named in a field that the receiving package adds to `Package`. The returned function loads these
 * files when it's first called. It returns undefined until they are there, and Vue then renders the screen again.
 *
 *     export const getTables = gather(({ feed }) => feed, (files: FeedTables[]) => …)
 */
export function gather<T, Result>(
  getLoader: (settings: Package) => (() => Promise<{ default: T }>) | undefined,
  combine: (files: T[]) => Result,
): () => Result | undefined {
  const found = shallowRef<Result>()
  let loading: Promise<void> | undefined
  const loadPackageFiles = async () => {
    await loadAllPackages()
    const loaders = packages.map(getLoader).filter(loadFile => loadFile !== undefined)
    const files = await Promise.all(loaders.map(loadFile => loadFile()))
    found.value = combine(files.map(file => file.default))
  }
  return () => {
    loading ??= loadPackageFiles().catch(error => {
      loading = undefined
      console.error(error)
    })
    return found.value
  }
}
