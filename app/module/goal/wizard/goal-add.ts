import { BaseController } from '@/global/base/base-controller'
import { keepEntered } from '@/global/visit/entered'
import { Loader } from '@/global/base/load/loader'
import { type Id, isSet, readList } from '@/global/request/values'
import { $modal } from '@/global/dialog/modal'
import { openModal } from '@/global/dialog/overlay'
import { onBackKey } from '@/global/navigation/back-key'
import { $history } from '@/global/navigation/router'
import { t } from '@/global/language/language'
import { Refusal } from '@/global/request/reply'
import { isEmpty } from '@/global/text/validator'
import { waitForPicks } from '@/global/visit/picks'
import { User } from '@/module/user/user'
import { Invitation } from '../invite/invitation'
import { rememberHasTeam } from '../team/remember-has-team'
import { isComplete, toOwnGoalBody, toTeamGoalsBody } from './goal-body'
import { getPickedPhotoUrl, type GoalDraft, isUntouched } from './goal-draft'
import { GoalFields } from './field/goal-fields'
import { Maker } from './maker'
import {
  type DraftEntry,
  type Entries,
  makeEntries,
  makeEntry,
  saveTypedEntries,
  toEntriesBody,
} from './road-map-lists'
import { Series, addTypedQuestion, toAllSeriesBody } from './field/series'

export type Step = 'kind' | 'ownGoal' | 'teamName' | 'teamGoals' | 'roadMap' | 'invite'

const previousSteps: Partial<Record<Step, Step>> = {
  ownGoal: 'kind',
  teamName: 'kind',
  teamGoals: 'teamName',
  roadMap: 'teamGoals',
  invite: 'roadMap',
}

/** The wizard that creates a personal goal, or a new team with its goals, its road map and its members. */
export class GoalAdd extends BaseController {
  step: Step = 'kind'
  categories = new Loader('goal/goalCate', undefined, { replyNeeds: 'any field' })
  iCategoryId: Id = 0

  own = new GoalFields(false)
  ownMaker = new Maker({
    api: 'goal/goalPersonalCreate',
    uploadApi: 'goal/goalPersonalUpload',
    photosMissing: 'Your goal has been created. Only its photo is missing.',
    findPhoto: ({ goal_id: iGoalId }, [photo]) =>
      iGoalId ? { photo, data: { iWidth: 0, iHeight: 0, sCoordinates: '', iGoalId } } : undefined,
  })

  createData = { sTeamName: '' }
  team = new GoalFields(true)
  entries = makeEntries()
  /** The texts of new entries that were typed but not added yet. */
  boxes: Partial<Record<keyof Entries, string>> = {}
  series = [new Series()]
  invitation = new Invitation()
  teamMaker = new Maker({
    api: 'goal/goalNewTeamCreate',
    uploadApi: 'goal/goalNewTeamUpload',
    photosMissing: 'Your team has been created. Only photos of its goals are missing.',
    onSuccess: rememberHasTeam,
    findPhoto({ is_upload, imgs: aUploads }, photos) {
      if (!isSet(is_upload)) return
      const next = readList(aUploads).find(({ url }) => photos.includes(url))
      return { photo: next?.url, data: { aUploads, iGoalId: next?.id } }
    },
  })

  constructor() {
    super()
    onBackKey(50, () => this.previousStep, this.stepBack)
    const { own, team, ownMaker, teamMaker } = this
    keepEntered({
      name: 'goal',
      // Members are asked before they discard more than a line of text. Here they must always be asked, because even a
      // short title takes several steps. So this returns JSON, which is always longer than a line.
      read: () =>
        ownMaker.pendingPhotosText ||
        teamMaker.pendingPhotosText ||
        (this.hasUnsentInput && JSON.stringify([own.goals, team.goals])),
      store: this.readEntered,
      write: this.restoreEntered,
      isOnItsWay: () => ownMaker.isProcessing || teamMaker.isProcessing,
    })
  }

  private readEntered(): object {
    const { step, iCategoryId, createData, entries, boxes, series, own, team, invitation, ownMaker, teamMaker } = this
    const { chosen, searchData } = invitation
    const goals = { own: own.goals, team: team.goals }
    const makers = [ownMaker, teamMaker]
    return { step, iCategoryId, createData, entries, boxes, series, ...goals, chosen, searchData, makers }
  }
  private restoreEntered({ own, team, entries, chosen, searchData, makers = [{}, {}], ...rest }: any): void {
    const readGoal = ({ photo, ...goal }: GoalDraft) => ({ ...goal, ...(photo?.url && { photo }) })
    const readEntry = ({ text, edited }: DraftEntry) => ({ ...makeEntry(text), edited })
    const goals = { own: own.map(readGoal), team: team.map(readGoal) }
    const people = chosen.map((person: object) => User.from(person))
    const lists = Object.entries<DraftEntry[]>(entries).map(([field, list]) => [field, list.map(readEntry)])
    Object.assign(this, rest, { entries: Object.fromEntries(lists) })
    this.own.goals = goals.own
    this.team.goals = goals.team
    this.own.openUnsavedTask()
    this.team.openUnsavedTask()
    this.invitation.chosen = people
    Object.assign(this.invitation.searchData, searchData)
    this.ownMaker.restoreProgress(makers[0])
    this.teamMaker.restoreProgress(makers[1])
  }

  chooseKind(step: Step, iCategoryId: Id): void {
    Object.assign(this, { step, iCategoryId })
  }

  /** The member has entered something, and neither the goal nor the team exists yet. */
  private get hasUnsentInput(): boolean {
    const { own, team, createData, ownMaker, teamMaker } = this
    const isMade = !!ownMaker.made || !!teamMaker.made
    return !isMade && (!!createData.sTeamName || ![...own.goals, ...team.goals].every(isUntouched))
  }

  /** The step before this one. Undefined on the first step, and as soon as the goal or the team is being created. */
  private get previousStep(): Step | undefined {
    const { ownMaker, teamMaker } = this
    const isSent = [ownMaker, teamMaker].some(maker => maker.isProcessing || maker.made)
    return isSent ? undefined : previousSteps[this.step]
  }

  /** Leaves the wizard if there is no step to go back to. */
  stepBack(): void {
    if (this.previousStep) this.step = this.previousStep
    else this.goBack()
  }

  /** Leaves the wizard, and opens the weekly planner. */
  cancelCreate(): void {
    $history.backTo('/app/goals')
  }

  /** Opens the ready-made plans of the chosen category. */
  goTemplate(form: GoalFields): void {
    void openModal(() => import('./field/plan-picker.vue'), { category: this.iCategoryId, form })
  }

  /** Creates the personal goal, then opens the list of goals. */
  async savePersonalGoal(): Promise<void> {
    if (!this.ownMaker.made && !this.own.saveOpenTask()) return
    const prepare = async () => {
      await waitForPicks()
      const [goal] = this.own.goals
      if (isEmpty(goal!.title)) throw new Refusal(t('Please enter your Goal title.'))
      if (!goal!.tasks.some(({ deadline }) => deadline)) throw new Refusal(t('Please create at least 1 task.'))
      return { body: toOwnGoalBody(goal!, this.iCategoryId), photos: [getPickedPhotoUrl(goal!)] }
    }
    if (await this.ownMaker.create(prepare, this.own.getIncompleteWarning())) this.goToPage('#/app/goal/my-goals')
  }

  /** Goes on to the goals if the team has a name. Nothing is sent yet. */
  saveTeamName(): void {
    if (isEmpty(this.createData.sTeamName)) void $modal.alert(t('Please input your Team Name'))
    else this.step = 'teamGoals'
  }

  /** Only complete goals are sent. */
  private get goalsToSend(): GoalDraft[] {
    return this.team.goals.filter(isComplete)
  }
  /** Goes on to the road map if at least one goal is complete. Nothing is sent yet. */
  async saveTeamGoal(): Promise<void> {
    if (!this.team.saveOpenTask()) return
    if (!this.goalsToSend.length) {
      // A goal with a title may look complete to the member, so its first task shows what is missing.
      const named = this.team.goals.find(({ title }) => !isEmpty(title))
      if (named) this.team.saveMilestone(named.tasks[0]!)
      return $modal.alert(t('Please complete at least 1 Goal.'))
    }
    if (this.isProcessing) return
    this.isProcessing = true
    const ask = this.team.getIncompleteWarning()
    if (!ask || (await $modal.ask(ask))) this.step = 'roadMap'
    this.isProcessing = false
  }

  newSeries(): void {
    this.series.push(new Series())
  }
  /** Adds texts to the road map that were typed but not added yet, then opens the last step. */
  goInvite(): void {
    saveTypedEntries(this.entries, this.boxes)
    for (const { rhythms } of this.series) for (const questions of rhythms) addTypedQuestion(questions)
    this.step = 'invite'
  }

  /** Creates the team with everything that was entered, and invites its members. */
  async sendInvite(): Promise<void> {
    const { createData, iCategoryId, team, entries, series, invitation } = this
    const prepare = async () => {
      await waitForPicks()
      await invitation.ensureChosen()
      const body = {
        ...createData,
        iCategoryId,
        ...toTeamGoalsBody(team.goals),
        ...toEntriesBody(entries),
        aPathlyn: toAllSeriesBody(series, team.goals),
        sIds: invitation.sIds,
        sEmail: invitation.sEmail,
        iMethod: 1,
      }
      return { body, photos: this.goalsToSend.map(getPickedPhotoUrl) }
    }
    if (!(await this.teamMaker.create(prepare))) return
    const { team_id } = this.teamMaker.made!
    this.goToPage(team_id ? `#/app/team_goal/${team_id}` : '#/app/goals')
  }
}
