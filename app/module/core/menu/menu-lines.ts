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
import { packages } from '@/global/screens'
import { toAddress, toHref } from '@/global/navigation/address'
import { findScreenAddress } from '@/global/navigation/navigation'
import { router } from '@/global/navigation/router'
import { getPerm } from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'
import { plainText } from '@/global/text/markup'
import { $coreMenu } from './core-menu'

/** A line of the right menu. */
export interface RightMenuLine {
  label: English
  path: string
  icon: string
  /** The icon while its screen is open. */
  chosen: string
}

/** Returns the line for the chat that the site has, if any. */
function getChatLine(): [RightMenuLine] | [] {
  const name = $coreSettings.get('chat_module')
  const path = name && findScreenAddress(toAddress(name))
  return path ? [{ label: 'Chat', path, icon: chatbubblesOutline, chosen: chatbubbles }] : []
}

/** Returns the lines of the right menu: the goal features, the chat and the settings. */
export const getRightMenuLines = (): RightMenuLine[] => [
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
  ...getChatLine(),
  { label: 'Settings', path: '#/app/settings', icon: settingsOutline, chosen: settings },
]

/** A line of the left menu. */
interface LeftMenuLine {
  label: Sentence
  icon: string
  address: string
  /** While a screen of this package is open, its first line is highlighted. Undefined if the line is never highlighted. */
  packageName?: string
}

const isOpenToMember = ({ permission }: { permission?: string }) => !permission || getPerm(permission)

/** Returns the lines that the packages declare, in three groups: the first, the middle and the last ones of the menu. */
function getPackageLines(): [LeftMenuLine[], LeftMenuLine[], LeftMenuLine[]] {
  const lines = packages
    .flatMap(({ name, menu = [] }) => menu.map(entry => ({ ...entry, packageName: entry.isLast ? undefined : name })))
    .filter(isOpenToMember)
  return [
    lines.filter(({ isFirst }) => isFirst),
    lines.filter(({ isFirst, isLast }) => !isFirst && !isLast),
    lines.filter(({ isLast }) => isLast),
  ]
}

/** Returns the lines that the site defines, without those whose screen the app lacks or this member may not open. */
function getSiteLines(): LeftMenuLine[][] {
  const groups: LeftMenuLine[][] = [[]]
  for (const line of $coreMenu.get()) {
    // The site spells it this way.
    if (line.type === 'devider') groups.push([])
    const label = plainText(line.label)
    const address = toHref(line.path)
    if (!label || !address?.startsWith('#') || !findScreenAddress(address)) continue
    const { module: name, endsSession, permission } = router.resolve(address.slice(1)).meta
    if (endsSession || !isOpenToMember({ permission })) continue
    // With "%s", the label is shown as it is. On its own, it would be translated like a text of the app.
    groups.at(-1)!.push({ label: ['%s', label], icon: getIcon(address, name), address, packageName: name })
  }
  return groups
}

/** Returns the app's own icon for this address or package, because the site's icons have another style. */
function getIcon(address: string, packageName?: string): string {
  const rightMenuLine = getRightMenuLines().find(({ path }) => path === address)
  const entries = packages.filter(({ name }) => name === packageName).flatMap(({ menu = [] }) => menu)
  const entry = entries.find(entry => entry.address === address) ?? entries[0]
  return rightMenuLine?.icon ?? entry?.icon ?? ellipseOutline
}

/**
 * Returns the lines of the left menu, in groups with a divider between them. They are those that the site defines, or else
 * those of the packages. The last group, with lines such as "Privacy", always comes from the packages.
 */
export function getLeftMenuGroups(): LeftMenuLine[][] {
  const [first, middle, last] = getPackageLines()
  const siteGroups = getSiteLines()
  const hasSiteLines = siteGroups.some(({ length }) => length)
  const groups = hasSiteLines ? [...siteGroups, last] : [first, middle, last]
  return groups.filter(({ length }) => length)
}
