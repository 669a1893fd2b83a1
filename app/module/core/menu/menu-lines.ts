import {
  bookmark,
  bookmarkOutline,
  chatbubbles,
  chatbubblesOutline,
  checkmarkDoneCircle,
  checkmarkDoneCircleOutline,
  ellipseOutline,
  map,
  mapOutline,
  people,
  peopleOutline,
  personAdd,
  personAddOutline,
  settings,
  settingsOutline,
  sparkles,
  sparklesOutline,
} from 'ionicons/icons'
import type { English, Sentence } from '@/global/language/language'
import { $coreSettings } from '@/global/session/core-settings'
import { type MenuEntry, packages } from '@/global/screens'
import { toAddress, toHref } from '@/global/navigation/address'
import { findScreen } from '@/global/navigation/navigation'
import { router } from '@/global/navigation/router'
import { getPerm } from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'
import { plainText } from '@/global/text/markup'
import { $coreMenu, type SiteLine } from './core-menu'

export interface Feature {
  label: English
  path: string
  icon: string
  /** The icon while its screen is open. */
  chosen: string
}

/** The chat that the site has, if any. */
function getChat(): Feature[] {
  const name = $coreSettings.get('chat_module')
  const path = name && findScreen(toAddress(name))
  return path ? [{ label: 'Chat', path, icon: chatbubblesOutline, chosen: chatbubbles }] : []
}

/** The goal features, the chat and the settings, in the right menu. */
export const getFeatures = (): Feature[] => [
  { label: 'Weekly Planner', path: '#/app/goals', icon: checkmarkDoneCircleOutline, chosen: checkmarkDoneCircle },
  { label: 'Goal Maps', path: '#/app/goal/adopt-plan', icon: mapOutline, chosen: map },
  { label: 'Inspiration', path: '#/app/goal/insights', icon: sparklesOutline, chosen: sparkles },
  {
    label: 'Rallyon',
    path: toAddress('goal', 'community', $viewer.get('iUserId')),
    icon: peopleOutline,
    chosen: people,
  },
  { label: 'Saved Articles', path: '#/app/goal/articles', icon: bookmarkOutline, chosen: bookmark },
  { label: 'Create New Team', path: '#/app/goal/add/new-team', icon: personAddOutline, chosen: personAdd },
  ...getChat(),
  { label: 'Settings', path: '#/app/settings', icon: settingsOutline, chosen: settings },
]

interface Line {
  label: Sentence
  icon: string
  address: string
  /** The package whose screens it leads to. */
  name?: string
  /** The lines are sorted by their section. There's a divider between two sections. */
  section: number
}

const LAST_SECTION = 1
const getSection = ({ isFirst, isLast }: MenuEntry) => (isLast ? LAST_SECTION : isFirst ? -1 : 0)

const isOpenToMember = ({ permission }: { permission?: string }) => !permission || getPerm(permission)

const getPackageLines = (): Line[] =>
  packages
    .flatMap(({ name, menu = [] }) => menu.map(entry => ({ ...entry, name, section: getSection(entry) })))
    .filter(isOpenToMember)
    .sort((a, b) => a.section - b.section)

/** Returns the lines that the site defines, without those whose screen the app lacks or this member may not open. */
function getSiteLines(): Line[] {
  const lines = $coreMenu.get()
  const isDivider = ({ type }: SiteLine) => type === 'devider'
  // Ends at 0, so that the packages' `LAST_SECTION` can follow.
  let section = -lines.filter(isDivider).length
  return lines.flatMap(line => {
    if (isDivider(line)) section++
    const label = plainText(line.label)
    const address = toHref(line.path)
    if (!label || !address?.startsWith('#') || !findScreen(address)) return []
    const { module: name, endsSession, permission } = router.resolve(address.slice(1)).meta
    if (endsSession || !isOpenToMember({ permission })) return []
    return { label: ['%s', label], icon: findIcon(address, name), address, name, section }
  })
}

/** Returns the app's own icon for this address or package, because the site's icons are different ones. */
function findIcon(address: string, name?: string): string {
  const feature = getFeatures().find(({ path }) => path === address)
  const entries = packages.flatMap(({ name: other, menu = [] }) => (other === name ? menu : []))
  return (feature ?? entries.find(entry => entry.address === address) ?? entries[0])?.icon ?? ellipseOutline
}

const divider = { type: 'divider', icon: '', label: '', path: '', name: undefined } as const

/**
 * Returns the lines of the left menu: those that the site defines, or else those of the packages. The last section, with
 * lines such as "Privacy", always comes from the packages. The first line of a package is highlighted while one of its
 * screens is open.
 */
export function getSections() {
  const [siteLines, packageLines] = [getSiteLines(), getPackageLines()]
  const shown = siteLines.length
    ? [...siteLines, ...packageLines.filter(({ section }) => section === LAST_SECTION)]
    : packageLines
  return shown.flatMap(({ label, icon, address, name, section }, i, all) => {
    const isMarked = section < LAST_SECTION && all.findIndex(entry => entry.name === name) === i
    const line = { type: 'item', icon, label, path: address, name: isMarked ? name : undefined } as const
    return i && all[i - 1]!.section < section ? [divider, line] : [line]
  })
}
