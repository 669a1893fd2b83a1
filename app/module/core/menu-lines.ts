import {
  bookmark,
  bookmarkOutline,
  calendar,
  calendarOutline,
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
import { packages } from '@/global/screens'
import { toAddress } from '@/global/service/address'
import { $menu } from '@/global/service/menu'
import { open } from '@/global/service/router'
import { $site } from '@/global/service/site'
import { $viewer } from '@/global/service/viewer'

export function follow(address: string): void {
  $menu.close()
  open(address)
}

/** The goal features and the settings, in the right menu. */
export const getFeatures = () => {
  const features: [label: string, screen: string, address: string, icon: string, chosen: string][] = [
    ['Weekly Planner', 'GoalHome', 'app/goals', calendarOutline, calendar],
    ['Goal Maps', 'GoalAdoptPlan', 'app/goal/adopt-plan', mapOutline, map],
    ['Inspiration', 'GoalInsight', 'app/goal/insights', sparklesOutline, sparkles],
    ['Rallyon', 'GoalCommunity', toAddress('goal', 'community', $viewer.get('iUserId')), peopleOutline, people],
    ['Saved Articles', 'GoalArticle', 'app/goal/articles', bookmarkOutline, bookmark],
    ['Create New Team', 'GoalAddNewTeam', 'app/goal/add/new-team', personAddOutline, personAdd],
    ['Settings', 'settingHome', 'app/settings', settingsOutline, settings],
  ]
  return features.map(([label, screen, address, icon, chosen]) => ({
    label,
    screen: 'app.' + screen,
    address,
    icon,
    chosen,
  }))
}

/** What the packages offer to this member, in the left menu. */
export const getSections = () =>
  packages.flatMap(({ name, menu = [] }) =>
    menu
      .filter(({ permission }) => !permission || $site.getPerm(permission))
      .map(({ label, icon, address }) => ({ type: 'item', icon, label, path: address, name })),
  )
