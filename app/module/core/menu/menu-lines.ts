import {
  bookmark,
  bookmarkOutline,
  calendar,
  calendarOutline,
  chatbubbles,
  chatbubblesOutline,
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
import type { English } from '@/global/language/language'
import { $coreSettings } from '@/global/session/core-settings'
import { type MenuEntry, packages } from '@/global/screens'
import { toAddress } from '@/global/navigation/address'
import { findScreen } from '@/global/navigation/navigation'
import { getPerm } from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'

interface Feature {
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
  { label: 'Weekly Planner', path: '#/app/goals', icon: calendarOutline, chosen: calendar },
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

const getPlace = ({ isFirst, isLast }: MenuEntry) => Number(!!isLast) - Number(!!isFirst)

const divider = { type: 'divider', icon: '', label: '', path: '', name: undefined } as const

/** What the packages offer to this member, in the left menu. A package's first line is marked on its screens. */
export const getSections = () =>
  packages
    .flatMap(({ name, menu = [] }) => menu.map(entry => ({ ...entry, name, place: getPlace(entry) })))
    .filter(({ permission }) => !permission || getPerm(permission))
    .sort((a, b) => a.place - b.place)
    .flatMap(({ label, icon, address, name, place }, i, all) => {
      const isMarked = place <= 0 && all.findIndex(entry => entry.name === name) === i
      const line = { type: 'item', icon, label, path: address, name: isMarked ? name : undefined }
      return i && all[i - 1]!.place < place ? [divider, line] : [line]
    })
