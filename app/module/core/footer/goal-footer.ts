import { shallowRef, watch } from 'vue'
import { BaseController } from '@/global/base/base-controller'
import { onDestroyed, whileScreenOpen } from '@/global/visit/while-open'
import { $http2 } from '@/global/request/http2'
import { isSameId, readList } from '@/global/request/values'
import { onBackKey } from '@/global/navigation/back-key'
import { getDataVersion, isOutdated } from '@/global/request/changes'
import { $menu } from '@/global/navigation/menu'
import { openAsRoot } from '@/global/navigation/navigation'
import { router } from '@/global/navigation/router'
import { rememberHasTeam } from '@/module/goal/team/remember-has-team'
import { Team } from '@/module/goal/team/team'

const api = 'goal/teamGoalFetch'
const iLimit = 5

/** Loads the complete list, and not only its first page, because no other list in the app leads to these teams. */
async function loadAllTeams(): Promise<Team[]> {
  const teams: Team[] = []
  const isNew = (team: Team) => !teams.some(other => isSameId(other.getId(), team.getId()))
  for (let iPage = 1; ; iPage++) {
    const reply = await $http2.post(api, { iPage, iLimit, sSearch: '', sAction: 'more' }, { kind: 'load' })
    const page = readList(reply).map(row => Team.from(row))
    const added = page.filter(isNew)
    teams.push(...added)
    // A page may begin with a team of the page before, if somebody has added one meanwhile. But if it has no new team at
    // all, the site ignores `iPage` and would send the same teams for ever.
    const isLastPage = page.length < iLimit || !added.length
    if (isLastPage) return teams
  }
}

/** The panel with quick links and the member's teams, which opens over the screen. */
export class LinkPanel extends BaseController {
  isOpen = false
  teams: Team[] = []
  /** What `getDataVersion` returned when the teams had loaded. */
  private loadedVersion = 0

  /** Opens or closes the panel. Opening it loads the teams if they may be outdated. */
  toggle(): void {
    this.isOpen = !this.isOpen
    const mayBeOutdated = !this.teams.length || isOutdated(this.loadedVersion)
    if (this.isOpen && mayBeOutdated) void this.loadMoreTeam()
  }

  /** Loads all teams again. */
  async loadMoreTeam(): Promise<void> {
    const teams = await this.send<Team[]>(api, undefined, {
      kind: 'load',
      request: loadAllTeams,
      // Without this, opening the panel again would send the request again while it's pending.
      busyField: 'isProcessing',
      // After a failed reload, the panel still shows the old teams.
      quiet: this.teams.length > 0,
    })
    if (!teams) return
    this.teams = teams
    // The member may have been invited to their first team since they signed in.
    if (teams.length) rememberHasTeam()
    this.loadedVersion = getDataVersion()
  }
}

/** The panel in the footer of the open screen, if it has one. */
const screenPanel = shallowRef<LinkPanel>()

/**
 * The bar at the foot of a screen or of the right menu. In the menu, its middle button closes the menu, and opens the panel
 * of the screen below. If that has no footer, the panel opens in the menu.
 */
export class FooterMenu extends BaseController {
  readonly ownPanel = new LinkPanel()

  constructor(private readonly isInMenu: boolean) {
    super()
    const { ownPanel } = this
    const closePanel = () => (ownPanel.isOpen = false)
    if (isInMenu) {
      // Otherwise the panel would cover the menu when that opens again.
      watch(() => $menu.opened, closePanel)
      return
    }
    // The member may have chosen something in the menu while that covered the panel, perhaps the open screen itself.
    onDestroyed(router.afterEach(closePanel))
    onBackKey(() => ownPanel.isOpen, ownPanel.toggle)
    whileScreenOpen(() => {
      screenPanel.value = ownPanel
      return () => {
        // The next screen may have set its own panel already.
        if (screenPanel.value === ownPanel) screenPanel.value = undefined
      }
    })
  }

  /** The panel that the middle button opens. */
  get panel(): LinkPanel {
    return (this.isInMenu && screenPanel.value) || this.ownPanel
  }

  /** Opens or closes the panel. */
  showPopup(): void {
    const isBelowMenu = this.panel !== this.ownPanel
    if (isBelowMenu) $menu.close()
    this.panel.toggle()
  }

  /** Opens a section of the app, and closes the menu and the panel. */
  goToPageCus(path: string): void {
    $menu.close()
    this.panel.isOpen = false
    openAsRoot(path)
  }
}
