import { BaseController } from '@/global/base/base-controller'
import { type English, type Sentence, t } from '@/global/language/language'
import { escapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { validDeadline } from '@/module/goal/model/deadline'
import { getIncompleteTitles } from '../goal-body'
import { GoalDraft, isBlank, isUntouched, toGoalDraft, joinDayParts, TaskDraft } from '../goal-draft'

/** The deadline hasn't changed since it was saved. */
const isDeadlineSaved = ({ deadline, parts }: TaskDraft): boolean =>
  !!deadline && joinDayParts(deadline) === joinDayParts(parts)

/** The form for goals: a personal one, or several goals of a new team. One task at a time is open for editing. */
export class GoalFields extends BaseController {
  goals = [new GoalDraft()]
  opened?: { task: TaskDraft; part: 'title' | 'deadline' }
  /** The error message for the open task. */
  error = ''

  constructor(readonly isTeam: boolean) {
    super()
  }

  /** The title as it will be sent: for a team's goal as it was typed, for a personal one as it was saved. */
  getTitle(task: TaskDraft): string {
    return this.isTeam ? task.text : task.title
  }

  addGoal(): void {
    this.goals.push(new GoalDraft())
  }

  /** Opens a task for editing. Without a task, it closes the open one. */
  private setOpenTask(task?: TaskDraft, part: 'title' | 'deadline' = 'title', error = ''): void {
    this.opened = task && { task, part }
    this.error = error
  }
  /** Opens the task that was being edited when the member left, because a closed task doesn't show unsaved changes. */
  openUnsavedTask(): void {
    const isSaved = (task: TaskDraft) => isDeadlineSaved(task) && this.getTitle(task) === task.text
    const allTasks = this.goals.flatMap(({ tasks }) => tasks)
    const unsavedTask = allTasks.find(task => !isSaved(task) && !isBlank(task))
    const isTitleSaved = unsavedTask?.text === unsavedTask?.title
    this.setOpenTask(unsavedTask, isTitleSaved ? 'deadline' : 'title')
  }
  /** Opens the title of a task for editing. If the deadline of another task was open, saves it first. */
  editMilestone(task: TaskDraft): void {
    if (this.opened?.part === 'deadline' && this.opened.task !== task) this.saveOpenTask()
    this.setOpenTask(task)
  }

  /** To be called when the member corrects the input. */
  clearError(): void {
    this.error = ''
  }

  /**
   * To be called before the whole form is saved. If the open task is incomplete, shows what is missing and returns
   * false. When the member then saves the form again, returns true, so that they can go on without this task. But at
   * least one other task must be complete.
   */
  saveOpenTask(): boolean {
    const { opened } = this
    const goal = opened && this.goals.find(({ tasks }) => tasks.includes(opened.task))
    if (!goal || isBlank(opened.task)) return true
    const hasCompleteTask = this.goals.some(({ tasks }) => tasks.some(({ deadline }) => deadline))
    if (this.error && hasCompleteTask) return true

    const { task } = opened
    if (opened.part === 'title') this.saveMilestone(task)
    // A missing title stays open.
    if (this.opened?.part === 'title') return false
    // An unchanged deadline isn't saved again, because that would delete `planned`, the site's own text for it.
    if (isDeadlineSaved(task)) this.setOpenTask()
    else this.saveDeadline(task, goal)
    // An invalid deadline stays open.
    return !this.opened
  }

  /** Saves the title of a task, then opens its deadline. */
  saveMilestone(task: TaskDraft): void {
    if (isEmpty(task.text)) return this.setOpenTask(task, 'title', t('Please enter task title'))
    task.title = task.text
    this.setOpenTask(task, 'deadline')
  }

  /** Saves the deadline of a task and closes the task. If it was the last one, an empty task is added. */
  saveDeadline(task: TaskDraft, { tasks }: GoalDraft): void {
    if (!validDeadline(joinDayParts(task.parts)))
      return this.setOpenTask(task, 'deadline', t('Please enter valid task deadline'))
    task.deadline = { ...task.parts }
    task.planned = undefined
    if (tasks.at(-1)!.deadline) tasks.push(new TaskDraft())
    this.setOpenTask()
  }

  /** Returns a question for the member if they have entered something incomplete, which won't be sent. */
  getIncompleteWarning(): Sentence | undefined {
    const names = getIncompleteTitles(this.goals, this.isTeam).map(escapeHTML)
    if (names.length) return ['Go on without what is not complete yet?\n%s', names.join('\n')]
  }

  /** Returns a question for the member if a plan would replace what they have entered. */
  getReplaceQuestion(): English | undefined {
    // A team keeps its goals, and gets the plan as a further one.
    if (this.isTeam) return
    const { photo, ...goal } = this.goals[0]!
    // The photo of another plan doesn't count: it comes back if the member chooses that plan again.
    const pickedPhoto = photo?.id ? undefined : photo
    if (!isUntouched({ ...goal, photo: pickedPhoto })) return 'This plan will take the place of what you have entered.'
  }

  /** Puts a plan into the form. For a team, the plan becomes a further goal, unless the first goal is still empty. */
  adoptPlan(plan: object): void {
    const goal = toGoalDraft(plan)
    const first = this.goals[0]!
    // A personal goal keeps its photo if the plan has none.
    if (!this.isTeam) goal.photo ??= first.photo
    if (!this.isTeam || isUntouched(first)) this.goals[0] = goal
    else this.goals.push(goal)
    this.setOpenTask()
  }
}
