import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { itemDeleted } from '@/global/base/item/item-events'
import { Loader } from '@/global/base/load/loader'
import { changeByGet, type SendOptions } from '@/global/request/send'
import { renewRecords } from '@/global/request/records'
import { isSameId, isSet, readList } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import { ifRefused, Refusal, type Reply } from '@/global/request/reply'
import { type English, t } from '@/global/language/language'
import { openModal } from '@/global/dialog/overlay'
import { leaveDeletedPage, removeFromBackStack } from '@/global/navigation/leave-deleted'
import { $history, router } from '@/global/navigation/router'
import type { SiteFormat } from '../model/deadline'
import { Goal, type GoalPartner } from '../model/goal'
import { getGoalPaths } from '../model/goal-path'
import { Task, sortByDeadline, threads } from '../task/task'
import { toggleSharing } from '../partner/toggle-sharing'
import { NewTask } from '../task/new-task'
import { congratulate } from './congratulate'

/** The screen of one goal: its tasks, its partners and everything that can be done with them. */
export class GoalPage extends ItemController<Goal> {
  readonly iGoalId: string
  /** The goal's tasks. The site calls them milestones. */
  milestones: Task[] = []
  readonly loader: Loader
  /** The task that was added last. The screen scrolls to it. */
  addedTask?: Task
  /** Created here and not in its sheet, because the sheet may close while the task is still being sent. */
  readonly newTask: NewTask

  constructor(iGoalId: string, { isNew = false, siteFormat }: { isNew?: boolean; siteFormat?: SiteFormat } = {}) {
    super(Goal.from({ iGoalId }))
    this.iGoalId = iGoalId
    this.newTask = new NewTask(iGoalId, this.showNewTask, siteFormat)
    this.loader = new Loader('goal/goalItem', { iGoalId }, { replyNeeds: ['id', 'iId'], onReply: this.showLoadedGoal })
    // The same goal has several addresses. Only the open one stays in the history, so that going back doesn't show the
    // goal a second time.
    const openPath = router.currentRoute.value.path
    for (const path of getGoalPaths(iGoalId)) if (path !== openPath) $history.splice(path)
    if (isNew) void openModal(() => import('./share-prompt.vue'), { vm: this })
  }

  private showLoadedGoal(reply: Reply): void {
    const partners = renewRecords(this.item.partners ?? [], readList<GoalPartner>(reply.partners), row => row.iUserId)
    // The `canEdit` of the reply is stored as `bCanEdit`, because the model has a method `canEdit`.
    this.item.replaceFields({ ...reply, bCanEdit: reply.canEdit, partners })
    const tasks = readList(reply.milestones).map(task => Task.from(task))
    this.milestones = renewRecords(this.milestones, tasks, task => task.getId())
  }

  override getActions(): ItemAction[] {
    const to = (path: string) => `#/app/${path}/${this.iGoalId}`
    if (!this.item.canEdit()) return [{ text: 'Leave this goal', run: this.goLeave }]
    return [
      { text: 'Add task', address: to('goal/milestone/add') },
      { text: 'Goal Summary', address: to('goal/edit/summary') },
      { text: 'Change Goal Photo', address: to('goal/edit/photo') },
      { text: 'Edit Completion Date', address: to('goal/edit/date') },
      { text: 'Invite Success Partner', address: to('goal/invite-partner') },
      { text: 'Invite Others to Join This Goal', address: to('goal/invite'), show: this.item.sType === 'group' },
      { text: 'Self-Examination', address: to('goal/self') },
      { text: 'Delete this goal', run: this.goDelete, destructive: true },
      { text: 'Goal Visibility', address: to('goal_visibility'), show: this.item.sType === 'group' },
      { text: 'Edit Notifications', address: to('goal_edit_notification'), show: this.item.iAdopt },
    ]
  }

  /** Deletes the goal after a question, then goes back. */
  goDelete(): Promise<void> {
    const question = 'Are you sure that you want to delete this goal? This action cannot be undone.'
    return this.quitGoal('goal/goalDelete', question, t('Cannot delete goal'))
  }
  /** Ends the membership in the goal after a question, then goes back. */
  goLeave(): Promise<void> {
    const question = 'Are you sure that you want to leave this goal?'
    return this.quitGoal('goal/memberLeave', question, t('Cannot leave goal'))
  }

  /**
   * Deletes or leaves the goal, then goes back. If the site refuses, the goal has changed and this screen is outdated.
   * So it closes all the same, and `refusal` is shown.
   */
  private async quitGoal(api: string, ask: English, refusal: string): Promise<void> {
    const request = (data: object) =>
      $http2.post(api, data).catch(
        ifRefused(() => {
          // Errors are shown on any screen, but the message of a reply only on this one.
          if (this.closed) throw new Refusal(refusal)
          return { message: refusal, isRefused: true }
        }),
      )
    const onSuccess = ({ isRefused }: Reply) => {
      for (const path of getGoalPaths(this.iGoalId)) removeFromBackStack(path)
      this.milestones.forEach(this.forgetThreads)
      if (!isRefused) itemDeleted.emit(this.item)
    }
    const reply = await this.send(api, { iGoalId: this.iGoalId }, { ask, request, onSuccess })
    if (reply && !this.closed) leaveDeletedPage()
  }

  /** Opens the sheet for a new task. */
  addTask(): void {
    void openModal(() => import('../task/add-task-sheet.vue'), { vm: this.newTask }, 'sheet')
  }
  /** Adds a task that was just created to the list. */
  showNewTask({ data }: Reply): void {
    // After a slow reply, the list may already contain the task.
    const isInList = this.milestones.some(task => isSameId(task.getId(), data?.id))
    // Without an id, the task appears only after the reload below.
    if (data?.id && !isInList) {
      this.addedTask = Task.from(data)
      this.milestones = sortByDeadline([...this.milestones, this.addedTask])
    }
    void this.loader.reloadIfOutdated()
  }

  openTaskScreen(task: Task, screen: 'edit' | 'assign'): void {
    this.goToPage(`#/app/goal/milestone/${screen}/${this.iGoalId}/${task.getId()}`)
  }
  /** Opens the notes or the comments of a task. */
  openThread(task: Task, thread: keyof typeof threads): void {
    this.goToPage('#' + this.getThreadPath(task, threads[thread]))
  }

  private getThreadPath(task: Task, thread: number): string {
    return `/app/goal/milestone/note/${this.iGoalId}/${task.getId()}/${thread}`
  }

  /** Removes the notes and the comments of a deleted task from the history. */
  private forgetThreads(task: Task): void {
    for (const thread of Object.values(threads)) removeFromBackStack(this.getThreadPath(task, thread))
  }

  /** Deletes a task after a question. */
  async goMilestoneDelete(task: Task): Promise<void> {
    const data = { iGoalId: this.iGoalId, iMilestoneId: task.getId() }
    const ask = 'Are you sure that you want to delete this task?'
    if (!(await this.sendTaskChange(task, 'goal/taskDelete', data, { ask }))) return
    this.milestones = this.milestones.filter(other => !isSameId(other.getId(), task.getId()))
    this.forgetThreads(task)
  }

  /** Loads the goal again after the request, because only the site knows what the request has changed there. */
  private async sendTaskChange(task: Task, api: string, data: object, options: SendOptions) {
    const reply = await this.send<Reply>(api, data, { record: task, ...options })
    void this.loader.reloadIfOutdated()
    return reply
  }

  canDrag(task: Task): boolean {
    return isSet(this.item.isMember) && task.getSwipeEffect() !== 'locked'
  }

  /**
   * Completes an open task, or reopens a done one if that is allowed. Congratulates the member if that has completed
   * the goal.
   */
  async toggleTask(task: Task): Promise<void> {
    const swipeEffect = task.getSwipeEffect()
    const canToggle = this.canDrag(task) && swipeEffect !== 'springBack'
    if (!canToggle) return
    const isCompleting = swipeEffect === 'complete'
    const data = { item_id: task.getId(), status: isCompleting ? 'complete' : '', iAdopt: task.iAdopt ?? '' }
    const tasksWhenSent = this.milestones
    const reply = await this.sendTaskChange(task, 'goal/doCompleteMilestoneGoal', data, changeByGet)
    if (!reply) return
    task.merge({ is_completed: isCompleting ? 1 : 0, ...reply })
    if (isCompleting) {
      // The site may have moved the due dates of other tasks. `index` is a task's place in the list before the request.
      for (const { index, deadline_txt } of readList(reply.miles)) tasksWhenSent[index]?.merge({ deadline_txt })
    }
    // If the reply lacks the goal's new progress, the old one stays.
    const { iCompletionShow = this.item.iCompletionShow, iCompletion = this.item.iCompletion } = reply
    this.item.merge({ iCompletionShow, iCompletion })
    if (reply.iCompletionShow === '100%') void congratulate(this, this.item)
  }

  /** Shares the goal with a partner, or stops sharing it. */
  async onCheckToggle(partner: GoalPartner): Promise<void> {
    await toggleSharing(partner, { iGoalId: this.item.getId(), iUserId: partner.iUserId })
  }

  /** Posts the goal to the community, which is called "Rallyon". Returns true once that has worked. */
  async shareWithRallyon(): Promise<boolean> {
    if (!this.loader.isReady || this.isProcessing) return false
    return !!(await this.send('goal/shareWithRallyon', { sContent: this.item.title, iGoalId: this.iGoalId }))
  }
}
