import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { itemDeleted } from '@/global/base/item/item-events'
import { Loader } from '@/global/base/load/loader'
import { changeByGet, type SendOptions } from '@/global/request/send'
import { renewRecords } from '@/global/request/records'
import { isSameId, isSet, readList } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import { ifRefused, type Reply } from '@/global/request/reply'
import { type English, t } from '@/global/language/language'
import { openModal } from '@/global/dialog/overlay'
import { leaveDeleted } from '@/global/navigation/leave-deleted'
import { findScreen } from '@/global/navigation/navigation'
import { $history, router } from '@/global/navigation/router'
import { $globalData } from '@/global/session/global-data'
import { Goal, type GoalPartner } from '../model/goal'
import { Milestone, sortByDeadline } from '../milestone/milestone'
import { shareGoal } from '../partner/share-goal'
import { NewTask } from '../milestone/new-task'
import { congratulate } from './congratulate'

/** One goal: its tasks, its partners and everything that can be done to it. */
export class GoalPage extends ItemController<Goal> {
  readonly iGoalId: string
  milestones: Milestone[] = []
  readonly loader: Loader
  /** The task that was added last. */
  added?: Milestone
  /** Kept here, so that the sheet still holds what was typed when it's opened again. */
  readonly newTask: NewTask

  constructor(iGoalId: string, { fromNav = '', dateFormat }: { fromNav?: string; dateFormat?: string } = {}) {
    super(Goal.from({ iGoalId }))
    this.iGoalId = iGoalId
    this.newTask = new NewTask(iGoalId, this.showTask, dateFormat)
    this.loader = new Loader('goal/goalItem', { iGoalId }, { needs: ['id', 'iId'], take: this.show })
    // A form leads back to the goal's plain address, wherever it was opened from.
    this.leaveTrail(router.currentRoute.value.path)
    // Offered once: members who come back to the goal have answered.
    const offer = `offered-${iGoalId}`
    if (fromNav && !$globalData.get(offer)) void openModal(() => import('./share-prompt.vue'), { goal: this })
    $globalData.set(offer, true)
  }

  private show(reply: Reply): void {
    // The site's `canEdit` is a flag, ours an operation.
    const partners = renewRecords(this.item.partners ?? [], readList<GoalPartner>(reply.partners), row => row.iUserId)
    this.item.renew({ ...reply, bCanEdit: reply.canEdit, partners })
    const tasks = readList(reply.milestones).map(task => Milestone.from(task))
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
      {
        text: 'Goal Visibility',
        address: to('goal_visibility'),
        show: this.item.sType === 'group' && findScreen(to('goal_visibility')),
      },
      { text: 'Edit Notifications', address: to('goal_edit_notification'), show: this.item.iAdopt },
    ]
  }

  goDelete(): Promise<void> {
    const question = 'Are you sure that you want to delete this goal? This action cannot be undone.'
    return this.endGoal('goal/goalDelete', question, t('Cannot delete goal'))
  }
  goLeave(): Promise<void> {
    const question = 'Are you sure that you want to leave this goal?'
    return this.endGoal('goal/memberLeave', question, t('Cannot leave goal'))
  }

  /** Also goes back if the site refuses: the goal is no longer what this screen shows. */
  private async endGoal(api: string, ask: English, refusal: string): Promise<void> {
    const data = { iGoalId: this.iGoalId }
    const via = () => $http2.post(api, data).catch(ifRefused(() => ({ message: refusal })))
    const whenDone = () => {
      this.leaveTrail()
      itemDeleted.emit(this.item)
    }
    const reply = await this.send(api, data, { ask, via, whenDone })
    if (reply && !this.closed) leaveDeleted()
  }

  /** Takes the goal's addresses out of the way back, except the one that is open. */
  private leaveTrail(open?: string): void {
    const id = this.iGoalId
    const paths = [`goal/${id}`, `goal/${id}/1`, `goal-partner/${id}`].map(path => '/app/' + path)
    for (const path of paths) if (path !== open) $history.splice(path)
  }

  addTask(): void {
    void openModal(() => import('../milestone/add-task-sheet.vue'), { vm: this.newTask }, 'sheet')
  }
  showTask({ data }: Reply): void {
    // Else it comes with the goal. Where this answer is late, it may have done so.
    if (data?.id && !this.milestones.some(task => isSameId(task.getId(), data.id))) {
      this.added = Milestone.from(data)
      this.milestones = sortByDeadline([...this.milestones, this.added])
    }
    void this.loader.renew()
  }

  goMilestone(task: Milestone, screen: string, ...thread: number[]): void {
    this.goToPage(['#/app/goal/milestone', screen, this.iGoalId, task.getId(), ...thread].join('/'))
  }

  async goMilestoneDelete(task: Milestone): Promise<void> {
    const data = { iGoalId: this.iGoalId, iMilestoneId: task.getId() }
    const ask = 'Are you sure that you want to delete this task?'
    if (!(await this.changeTask(task, 'goal/taskDelete', data, { ask }))) return
    this.milestones = this.milestones.filter(other => !isSameId(other.getId(), task.getId()))
  }

  /** What it does to the goal, and whether it was done where the answer got lost, only the site knows. */
  private async changeTask(task: Milestone, api: string, data: object, options: SendOptions) {
    const reply = await this.send<Reply>(api, data, { on: task, ...options })
    void this.loader.renew()
    return reply
  }

  canDrag(task: Milestone): boolean {
    return isSet(this.item.isMember) && task.getSwipe() !== 'locked'
  }

  /** Completes an open task and reopens a done one. */
  async doCompleteMilestone(task: Milestone): Promise<void> {
    const swipe = task.getSwipe()
    if (!this.canDrag(task) || swipe === 'held') return
    const data = {
      item_id: task.getId(),
      status: swipe === 'complete' ? 'complete' : '',
      iAdopt: task.iAdopt ?? '',
    }
    const { milestones } = this
    const reply = await this.changeTask(task, 'goal/doCompleteMilestoneGoal', data, changeByGet)
    if (!reply) return
    task.merge({ is_completed: data.status ? 1 : 0, ...reply })
    // `index` counts in the list as it was when this was sent.
    if (data.status)
      for (const { index, deadline_txt } of readList(reply.miles)) milestones[index]?.merge({ deadline_txt })
    const { iCompletionShow = this.item.iCompletionShow, iCompletion = this.item.iCompletion } = reply
    this.item.merge({ iCompletionShow, iCompletion })
    if (reply.iCompletionShow === '100%') void congratulate(this, this.item)
  }

  /** Whether a partner sees the goal. */
  async onCheckToggle(partner: GoalPartner): Promise<void> {
    const between = { iGoalId: this.item.getId(), iUserId: partner.iUserId }
    await shareGoal(partner, between)
  }

  /** Answers whether the community knows of the goal now. */
  async shareWithRallyon(): Promise<boolean> {
    if (!this.loader.isReady || this.isProcessing) return false
    return !!(await this.send('goal/shareWithRallyon', { sContent: this.item.title, iGoalId: this.iGoalId }))
  }
}
