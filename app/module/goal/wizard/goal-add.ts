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
import { waitForPickedPhotos } from '@/global/visit/picks'
import { User } from '@/module/user/user'
import { Invitation } from '../invite/invitation'
import { rememberHasTeam } from '../team/remember-has-team'
import { isComplete, toOwnGoalBody, toTeamGoalsBody, uncropped } from './goal-body'
import { getPickedPhotoUrl, GoalDraft, isUntouched } from './goal-draft'
import { GoalFields } from './field/goal-fields'
import { Maker } from './maker'
import { type DraftEntry, type Entries, makeEntries, makeEntry, applyTypedTexts, toEntriesBody } from './road-map-lists'
import { Series, addTypedQuestion, toSeriesFields } from './field/series'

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
  /** The category of the personal goal, which the member chooses in the first step. */
  iCategoryId: Id = 0

  /** The form for a personal goal. */
  own = new GoalFields(false)
  ownMaker = new Maker({
    api: 'goal/goalPersonalCreate',
    uploadApi: 'goal/goalPersonalUpload',
    photosMissing: 'Your goal has been created. Only its photo is missing.',
    // If the reply lacks the id of the new goal, its photo can't be uploaded.
    findNextPhoto: ({ goal_id }, [photo]) =>
      goal_id ? { photo, data: { ...uncropped, iGoalId: goal_id } } : undefined,
  })

  /** Sent as it is when the team is created. The member chooses its category in the first step. */
  createData = { sTeamName: '', iCategoryId: 0 as Id }
  /** The form for the goals of a new team. */
  team = new GoalFields(true)
  /** The lists on the road map of the team. */
  entries = makeEntries()
  /** For each of these lists, the text of a new entry that was typed but not added yet. */
  boxes: Partial<Record<keyof Entries, string>> = {}
  series = [new Series()]
  /** The open tab of the road map. Kept here, so that going back to that step leads to the same tab. */
  tab = 'Direction'
  /** The index of the open series, kept for the same reason. */
  openSeries = 0
  invitation = new Invitation()
  teamMaker = new Maker({
    api: 'goal/goalNewTeamCreate',
    uploadApi: 'goal/goalNewTeamUpload',
    photosMissing: 'Your team has been created. Only photos of its goals are missing.',
    onSuccess: rememberHasTeam,
    // As long as photos are missing, the site's replies have `is_upload` set, and list in `imgs` which ones, and for
    // which goals.
    findNextPhoto({ is_upload, imgs }, photos) {
      if (!isSet(is_upload)) return
      const next = readList(imgs).find(({ url }) => photos.includes(url))
      return { photo: next?.url, data: { aUploads: imgs, iGoalId: next?.id } }
    },
  })

  constructor() {
    super()
    onBackKey(() => this.previousStep, this.stepBack, { onEscape: false })
    const { own, team, ownMaker, teamMaker } = this
    keepEntered({
      name: 'goal',
      // Only decides whether going back asks the member first, which it does for more than a line of text. Here it must
      // always ask, because even a short title takes several steps. So this returns JSON, which is longer than a line.
      read: () =>
        ownMaker.missingPhotosText ||
        teamMaker.missingPhotosText ||
        (this.hasDraft && JSON.stringify([own.goals, team.goals])),
      store: this.collectEntered,
      write: this.restoreEntered,
      isOnItsWay: () => ownMaker.isProcessing || teamMaker.isProcessing,
    })
  }

  /**
   * Stored on the phone, where a later version of the app must be able to read it. So its fields keep their names. Once the
   * personal goal is saved, only an unfinished team is left, and the other way round.
   */
  private collectEntered(): object {
    const { step, iCategoryId, createData, entries, boxes, series, tab, openSeries, ownMaker, teamMaker } = this
    const { chosen, searchData } = this.invitation
    const team = { createData, entries, boxes, series, tab, openSeries, team: this.team.goals, chosen, searchData }
    return {
      step: ownMaker.areUploadsDone || teamMaker.areUploadsDone ? 'kind' : step,
      iCategoryId,
      ...(!ownMaker.areUploadsDone && { own: this.own.goals }),
      ...(!teamMaker.areUploadsDone && team),
      makers: [ownMaker, teamMaker],
    }
  }
  /** The first versions of the app have stored no `makers`, and the team's category as `iCategoryId`. */
  private restoreEntered({
    own = [new GoalDraft()],
    team = [new GoalDraft()],
    entries = makeEntries(),
    chosen = [],
    searchData,
    makers = [{}, {}],
    ...rest
  }: any): void {
    // The address of a photo is lost if the app has ended.
    const readGoal = ({ photo, ...goal }: GoalDraft) => (photo?.url ? { ...goal, photo } : goal)
    // With new keys, because these are counted from 1 again after each start of the app.
    const readEntry = ({ text, edited }: DraftEntry) => ({ ...makeEntry(text), edited })
    // Everything is read before the form changes. If a part can't be read, this throws, and the form stays as it was.
    const ownGoals = own.map(readGoal)
    const teamGoals = team.map(readGoal)
    const people = chosen.map((person: object) => User.from(person))
    const lists = Object.entries<DraftEntry[]>(entries).map(([field, list]) => [field, list.map(readEntry)])

    // `rest` has the fields that `collectEntered` stores under their own names.
    Object.assign(this, rest)
    this.createData.iCategoryId ??= this.iCategoryId
    this.entries = Object.fromEntries(lists) as Entries
    this.own.goals = ownGoals
    this.team.goals = teamGoals
    this.own.openUnsavedTask()
    this.team.openUnsavedTask()
    this.invitation.chosen = people
    Object.assign(this.invitation.searchData, searchData)
    this.ownMaker.restoreProgress(makers[0])
    this.teamMaker.restoreProgress(makers[1])
    // The first step shows nothing of what was entered. But going back from there asks whether to discard it.
    if (this.step === 'kind') this.step = this.createData.sTeamName ? 'teamName' : 'ownGoal'
  }

  chooseCategory(step: Step, iCategoryId: Id): void {
    this.step = step
    if (step === 'teamName') this.createData.iCategoryId = iCategoryId
    else this.iCategoryId = iCategoryId
  }

  /** The member has entered something for a goal or a team that doesn't exist yet. */
  private get hasDraft(): boolean {
    const { own, ownMaker, createData, team, teamMaker } = this
    const hasOwnGoal = !ownMaker.isCreated && !own.goals.every(isUntouched)
    const hasTeam = !teamMaker.isCreated && (!!createData.sTeamName || !team.goals.every(isUntouched))
    return hasOwnGoal || hasTeam
  }

  /** The step before this one. Undefined on the first step, and as soon as the goal or the team is being created. */
  private get previousStep(): Step | undefined {
    const { ownMaker, teamMaker } = this
    const isSent = [ownMaker, teamMaker].some(maker => maker.isProcessing || maker.isCreated)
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
    const { iCategoryId } = form.isTeam ? this.createData : this
    void openModal(() => import('./field/plan-picker.vue'), { category: iCategoryId, form })
  }

  /** Creates the personal goal, then opens the list of goals. */
  async savePersonalGoal(): Promise<void> {
    // Once the goal exists, only its photo is still sent. So its tasks aren't checked again, and `createWithPhotos` skips
    // `prepare`.
    if (!this.ownMaker.isCreated && !this.own.saveOpenTask()) return
    const prepare = async () => {
      await waitForPickedPhotos()
      const goal = this.own.goals[0]!
      if (isEmpty(goal.title)) throw new Refusal(t('Please enter your Goal title.'))
      const body = toOwnGoalBody(goal, this.iCategoryId)
      if (!Object.keys(body.aMilestones).length) throw new Refusal(t('Please create at least 1 task.'))
      return { body, photos: [getPickedPhotoUrl(goal)] }
    }
    const isCreated = await this.ownMaker.createWithPhotos(prepare, this.own.getIncompleteWarning())
    if (isCreated) this.goToPage('#/app/goal/my-goals')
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
      // A goal with a title may look complete to the member. Saving its first task shows them what is missing.
      const titledGoal = this.team.goals.find(({ title }) => !isEmpty(title))
      if (titledGoal) this.team.saveMilestone(titledGoal.tasks[0]!)
      return $modal.alert(t('Please complete at least 1 Goal.'))
    }
    // Ignores a second tap while the question is open.
    if (this.isProcessing) return
    this.isProcessing = true
    const warning = this.team.getIncompleteWarning()
    if (!warning || (await $modal.ask(warning))) this.step = 'roadMap'
    this.isProcessing = false
  }

  /** Adds a series and opens it. */
  newSeries(): void {
    this.openSeries = this.series.push(new Series()) - 1
  }
  /** Adds texts to the road map that were typed but not added yet, then opens the last step. */
  goInvite(): void {
    applyTypedTexts(this.entries, this.boxes)
    for (const { rhythms } of this.series) for (const questions of rhythms) addTypedQuestion(questions)
    this.step = 'invite'
  }

  /** Creates the team with everything that was entered, and invites its members. */
  async sendInvite(): Promise<void> {
    const { createData, team, entries, series, invitation } = this
    const prepare = async () => {
      await waitForPickedPhotos()
      await invitation.ensureSomebodyChosen()
      const body = {
        ...createData,
        ...toTeamGoalsBody(team.goals),
        ...toEntriesBody(entries),
        // The site's name for the check-in questions.
        aPathlyn: toSeriesFields(series, team.goals),
        ...invitation.toBody(),
      }
      return { body, photos: this.goalsToSend.map(getPickedPhotoUrl) }
    }
    const isCreated = await this.teamMaker.createWithPhotos(prepare)
    if (!isCreated) return
    const { team_id } = this.teamMaker.lastReply!
    this.goToPage(team_id ? `#/app/team_goal/${team_id}` : '#/app/goals')
  }
}
