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
  /** The icon on its own screen. */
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
  /** There is a line between two places. */
  place: number
}

const FOOT = 1
const getPlace = ({ isFirst, isLast }: MenuEntry) => (isLast ? FOOT : isFirst ? -1 : 0)

const isOpenToMember = ({ permission }: { permission?: string }) => !permission || getPerm(permission)

const getPackageLines = (): Line[] =>
  packages
    .flatMap(({ name, menu = [] }) => menu.map(entry => ({ ...entry, name, place: getPlace(entry) })))
    .filter(isOpenToMember)
    .sort((a, b) => a.place - b.place)

/** Those that the site names, as far as the app has a screen for them that this member may open. */
function getSiteLines(): Line[] {
  const lines = $coreMenu.get()
  const isDivider = ({ type }: SiteLine) => type === 'devider'
  let place = -lines.filter(isDivider).length
  return lines.flatMap(line => {
    if (isDivider(line)) place++
    const label = plainText(line.label)
    const address = toHref(line.path)
    if (!label || !address?.startsWith('#') || !findScreen(address)) return []
    const { module: name, endsSession, permission } = router.resolve(address.slice(1)).meta
    if (endsSession || !isOpenToMember({ permission })) return []
    return { label: ['%s', label], icon: findIcon(address, name), address, name, place }
  })
}

/** The site knows other icons than the app. */
function findIcon(address: string, name?: string): string {
  const feature = getFeatures().find(({ path }) => path === address)
  const entries = packages.flatMap(({ name: other, menu = [] }) => (other === name ? menu : []))
  return (feature ?? entries.find(entry => entry.address === address) ?? entries[0])?.icon ?? ellipseOutline
}

const divider = { type: 'divider', icon: '', label: '', path: '', name: undefined } as const

/**
 * The left menu: what the packages offer to this member, or the site's own lines. A package's first line is marked on its
 * screens.
 */
export function getSections() {
  const [own, others] = [getSiteLines(), getPackageLines()]
  const shown = own.length ? [...own, ...others.filter(({ place }) => place === FOOT)] : others
  return shown.flatMap(({ label, icon, address, name, place }, i, all) => {
    const isMarked = place < FOOT && all.findIndex(entry => entry.name === name) === i
    const line = { type: 'item', icon, label, path: address, name: isMarked ? name : undefined } as const
    return i && all[i - 1]!.place < place ? [divider, line] : [line]
  })
}
