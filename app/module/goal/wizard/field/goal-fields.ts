import { BaseController } from '@/global/base/base-controller'
import { type English, type Sentence, t } from '@/global/language/language'
import { escapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { validDeadline } from '@/module/goal/model/deadline'
import { findLeftOut } from '../goal-body'
import { GoalDraft, isBlank, isUntouched, readPlan, writeDay, TaskDraft } from '../goal-draft'

/** The form for goals: one of the member's own, or several of a new team. One task is open at a time. */
export class GoalFields extends BaseController {
  goals = [new GoalDraft()]
  opened?: { task: TaskDraft; part: 'title' | 'deadline' }
  /** What is wrong with the part that is open. */
  error = ''

  constructor(readonly isTeam: boolean) {
    super()
  }

  /** The title as it will be sent. */
  getTitle(task: TaskDraft): string {
    return this.isTeam ? task.text : task.title
  }

  addGoal(): void {
    this.goals.push(new GoalDraft())
  }

  private open(task?: TaskDraft, part: 'title' | 'deadline' = 'title', error = ''): void {
    this.opened = task && { task, part }
    this.error = error
  }
  /** Opens the task that was being written when the app ended: closed, it shows only what was saved of it. */
  reopen(): void {
    const isSaved = (task: TaskDraft) =>
      task.deadline && this.getTitle(task) === task.text && writeDay(task.deadline) === writeDay(task.parts)
    const task = this.goals.flatMap(({ tasks }) => tasks).find(task => !isSaved(task) && !isBlank(task))
    this.open(task, task?.text === task?.title ? 'deadline' : 'title')
  }
  editMilestone(task: TaskDraft): void {
    // Whoever goes on to another one has done with the last.
    if (this.opened?.part === 'deadline' && this.opened.task !== task) this.finish()
    this.open(task)
  }

  /** The member is mending it. */
  forgetError(): void {
    this.error = ''
  }

  /**
   * Takes the task that is open as it stands there, for whatever saves the whole. Answers false if something is missing:
   * the task says what. Whoever then leaves it so can go on without it, if there are others.
   */
  finish(): boolean {
    const { opened } = this
    const goal = opened && this.goals.find(({ tasks }) => tasks.includes(opened.task))
    if (!goal || isBlank(opened.task)) return true
    if (this.error && this.goals.some(({ tasks }) => tasks.some(({ deadline }) => deadline))) return true
    const { task } = opened
    if (opened.part === 'title') this.saveMilestone(task)
    if (this.opened?.part === 'title') return false
    // A plan's own deadline stays as the site has written it.
    if (task.deadline && writeDay(task.deadline) === writeDay(task.parts)) this.open()
    else this.saveDeadline(task, goal)
    return !this.opened
  }

  saveMilestone(task: TaskDraft): void {
    if (isEmpty(task.text)) return this.open(task, 'title', t('Please enter task title'))
    task.title = task.text
    this.open(task, 'deadline')
  }

  saveDeadline(task: TaskDraft, { tasks }: GoalDraft): void {
    if (!validDeadline(writeDay(task.parts))) return this.open(task, 'deadline', t('Please enter valid task deadline'))
    task.deadline = { ...task.parts }
    task.planned = undefined
    if (tasks.at(-1)!.deadline) tasks.push(new TaskDraft())
    this.open()
  }

  /** The question that comes first when something would be lost. */
  askLeftOut(): Sentence | undefined {
    const names = findLeftOut(this.goals, this.isTeam).map(escapeHTML)
    if (names.length) return ['Go on without what is not complete yet?\n%s', names.join('\n')]
  }

  /** The question that comes before a plan takes the place of what was written. */
  askReplace(): English | undefined {
    const { photo, ...goal } = this.goals[0]!
    // That of another plan is there again with it.
    if (!this.isTeam && !isUntouched({ ...goal, photo: photo?.id ? undefined : photo }))
      return 'This plan will take the place of what you have entered.'
  }

  /** In a team, a plan is added to the other goals. It replaces the first one only if nothing was entered there. */
  adoptPlan(plan: object): void {
    const goal = readPlan(plan)
    const [first] = this.goals
    if (!this.isTeam) goal.photo ??= first!.photo
    if (!this.isTeam || isUntouched(first!)) this.goals[0] = goal
    else this.goals.push(goal)
    this.open()
  }
}
