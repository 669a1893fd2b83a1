import { BaseController } from '@/global/base/base-controller'
import { Loader } from '@/global/base/load/loader'
import { readInteger } from '@/global/request/values'
import { openModal } from '@/global/dialog/overlay'
import { toAddress } from '@/global/navigation/address'
import { $history, router } from '@/global/navigation/router'
import { Team } from './team'

/** The screens of the road maps, by the category of the team: 1 for business, 2 for sports. */
const roadMapScreens: Record<number, string> = { 1: 'team_goal_roadmap', 2: 'team_goal_roadmap_sport' }

/** The teams by their ids, so that the next screen of a team has its name at once. */
const loadedTeams = new Map<string, Team>()

/** What all screens of a team share: its name, its statistics, and the menu that links the screens. */
export class TeamController extends BaseController {
  team: Team
  readonly loader: Loader

  constructor(readonly iTeamId: string) {
    super()
    this.team = loadedTeams.get(iTeamId) ?? Team.from({ iId: iTeamId })
    this.loader = new Loader(
      'goal/teamGoalHomeDetail',
      { iTeamId },
      {
        method: 'post',
        staysOnRefusal: true,
        unreachableText: 'Can not load data from server',
        onReply: reply => {
          this.team = Team.from({ iId: iTeamId }, reply)
          loadedTeams.set(iTeamId, this.team)
        },
      },
    )
  }

  addGoal(): void {
    this.goToPage(`#/app/goal/add/team/${this.iTeamId}`)
  }

  invite(): void {
    this.goToPage(`#/app/team_goal_invite/${this.iTeamId}`)
  }

  /** Opens the team's road map. Only business and sports teams have one. */
  async goRoadmap(): Promise<void> {
    // The team's category comes with the same response as its `stats`.
    const isTeamLoaded = !!this.team.stats
    if (!isTeamLoaded) await this.loader.load()
    const screen = roadMapScreens[readInteger(this.team.iCategory)]
    if (screen && !this.closed) this.switchScreen(screen)
  }

  /** Opens the menu that links the screens of the team. */
  async onMenu(): Promise<void> {
    // Always updates the statistics, because the member may have changed them. The menu doesn't wait for the reply, so
    // an entry that depends on it may only appear when the menu is opened again.
    void this.loader.reloadIfOutdated(true)
    const open = (screen: string) => () => this.switchScreen(screen)
    await this.openSheet([
      { text: 'Add Goals', run: this.addGoal },
      { text: 'This Week', run: open('team_goal_focus') },
      { text: 'Progress', run: open('team_goal_progress') },
      { text: 'Recent Activity', run: open('team_goal_recent') },
      { text: 'Invite', run: this.invite, show: this.team.canEditRoadmap },
      { text: 'Stats', run: () => openModal(() => import('./team-stats.vue'), { vm: this }, 'sheet') },
      { text: 'Team Members', run: open('team_goal_members') },
      {
        text: 'Discussion',
        run: () => this.goToPage(toAddress('discussion', 'user', this.team.iIdDiscussion, 'goal_team')),
        show: this.team.iIdDiscussion,
      },
    ])
  }

  /** Opens another screen of the team instead of this one, so that going back leads to the team's goals. */
  switchScreen(screen: string): void {
    const getPath = (screen: string) => `/app/${screen}/${this.iTeamId}`
    const { path } = router.currentRoute.value
    if (path === getPath(screen)) return
    // Removes this screen from the history, unless it's the one with the team's goals.
    if (path !== getPath('team_goal')) $history.splice()
    this.goToPage('#' + getPath(screen))
  }
}
