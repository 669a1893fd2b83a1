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

/** All of them: whoever has more than a page finds the others nowhere else. */
async function readTeams(): Promise<Team[]> {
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

/** The footer of the screen. The menu that may cover the screen has another one. */
const screenFooter = shallowRef<FooterMenu>()

/** The panel of quick links and the member's teams in it. */
export class FooterMenu extends BaseController {
  isOpen = false
  teams: Team[] = []
  /** They were read under this version. */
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

  /** The menu's middle button opens the panel of the screen below, where there is one. */
  get panel(): FooterMenu {
    return (this.isInMenu && screenFooter.value) || this
  }

  showPopup(): void {
    if (this.panel !== this) $menu.close()
    this.panel.toggle()
  }

  toggle(): void {
    this.isOpen = !this.isOpen
    // The member may have made a team since, or left one.
    if (this.isOpen && (!this.teams.length || isOutdated(this.version))) void this.loadMoreTeam()
  }

  async loadMoreTeam(): Promise<void> {
    const options = { kind: 'load', via: readTeams, busy: 'isProcessing', quiet: this.teams.length > 0 } as const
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
