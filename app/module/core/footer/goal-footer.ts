import { shallowRef } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { whileOpen } from '@/global/visit/while-open'
import { $http2 } from '@/global/request/http2'
import { isSameId, readList } from '@/global/request/values'
import { onBackKey } from '@/global/navigation/back-key'
import { getDataVersion, isOutdated } from '@/global/request/changes'
import { $menu } from '@/global/navigation/menu'
import { goToSection } from '@/global/navigation/navigation'
import { Team } from '@/module/goal/team/team'

const api = 'goal/teamGoalFetch'
const iLimit = 5

/** Loads all pages of the member's teams, because the app has no other list from which they can be opened. */
async function loadTeams(): Promise<Team[]> {
  const teams: Team[] = []
  for (let iPage = 1; ; iPage++) {
    const reply = await $http2.post(api, { iPage, iLimit, sSearch: '', sAction: 'more' }, { kind: 'load' })
    const isNew = (team: Team) => !teams.some(other => isSameId(other.getId(), team.getId()))
    const added = readList(reply)
      .map(row => Team.from(row))
      .filter(isNew)
    teams.push(...added)
    if (added.length < iLimit) return teams
  }
}

/** The footer of the open screen. The right menu, which can cover the screen, has a footer of its own. */
const screenFooter = shallowRef<FooterMenu>()

/** The state of a footer: whether its panel with quick links is open, and the member's teams, which are listed there. */
export class FooterMenu extends BaseController {
  isOpen = false
  teams: Team[] = []
  /** The version at which the teams were loaded, for `isOutdated`. */
  private version = 0

  constructor(readonly isInMenu: boolean) {
    super()
    if (isInMenu) return
    onBackKey(50, () => this.isOpen, this.toggle)
    whileOpen(() => {
      screenFooter.value = this
      return () => void (screenFooter.value === this && (screenFooter.value = undefined))
    })
  }

  /** The footer whose panel the button opens. In the menu, that's the footer of the screen below, if it has one. */
  get panel(): FooterMenu {
    return (this.isInMenu && screenFooter.value) || this
  }

  showPopup(): void {
    if (this.panel !== this) $menu.close()
    this.panel.toggle()
  }

  toggle(): void {
    this.isOpen = !this.isOpen
    // The member may have created or left a team since the last time.
    if (this.isOpen && (!this.teams.length || isOutdated(this.version))) void this.loadMoreTeam()
  }

  async loadMoreTeam(): Promise<void> {
    const options = { kind: 'load', via: loadTeams, busy: 'isProcessing', quiet: this.teams.length > 0 } as const
    const teams = await this.send<Team[]>(api, undefined, options)
    if (!teams) return
    this.teams = teams
    this.version = getDataVersion()
  }

  goToPageCus(path: string): void {
    $menu.close()
    this.panel.isOpen = false
    goToSection(path)
  }
}
