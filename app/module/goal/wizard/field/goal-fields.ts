import { BaseController } from '@/global/base/base-controller'
import { type English, type Sentence, t } from '@/global/language/language'
import { escapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { joinDayParts, validDeadline } from '@/module/goal/model/deadline'
import { getIgnoredTitles } from '../goal-body'
import {
  GoalDraft,
  isBlankTask,
  isDeadlineSaved,
  isTitleSaved,
  isUntouched,
  TaskDraft,
  toGoalDraft,
} from '../goal-draft'

/** The form for goals: a personal one, or several goals of a new team. One task at a time is open for editing. */
export class GoalFields extends BaseController {
  goals = [new GoalDraft()]
  /** The task that is open for editing, and which of its inputs is shown. */
  opened?: { task: TaskDraft; part: 'title' | 'deadline' }
  /** Says what the open task lacks. Empty once the member corrects it. */
  error = ''

  constructor(readonly isTeam: boolean) {
    super()
  }

  /**
   * The title as it will be sent: for a team's goal as it was typed, for a personal one as it was saved. A task whose title
   * was emptied isn't sent.
   */
  getTitle({ text, title }: TaskDraft): string {
    return this.isTeam || isEmpty(text) ? text : title
  }

  addGoal(): void {
    this.goals.push(new GoalDraft())
  }

  private openTask(task: TaskDraft, part: 'title' | 'deadline', error = ''): void {
    this.opened = { task, part }
    this.error = error
  }
  private closeTask(): void {
    this.opened = undefined
    this.error = ''
  }
  /** Opens the task that was being edited when the member left, because a closed task doesn't show unsaved changes. */
  openUnsavedTask(): void {
    // The title of a team's task needn't be saved, because it's sent as it was typed.
    const hasUnsavedTitle = (task: TaskDraft) => !this.isTeam && !isTitleSaved(task)
    const startedTasks = this.goals.flatMap(({ tasks }) => tasks).filter(task => !isBlankTask(task))
    const unsavedTask = startedTasks.find(task => hasUnsavedTitle(task) || !isDeadlineSaved(task))
    if (unsavedTask) this.openTask(unsavedTask, isTitleSaved(unsavedTask) ? 'deadline' : 'title')
    else this.closeTask()
  }
  /** Opens the title of a task for editing. If another task was open, saves it first. */
  editMilestone(task: TaskDraft): void {
    if (this.opened?.task !== task) this.saveOpenTask()
    this.openTask(task, 'title')
  }

  clearError(): void {
    this.error = ''
  }

  /**
   * To be called before the whole form is saved. Returns false if the open task is incomplete, and shows what it lacks.
   * The member can complete it, or save the form again to go on without it.
   */
  saveOpenTask(): boolean {
    if (!this.opened || isBlankTask(this.opened.task)) return true
    const { task, part } = this.opened
    const wasErrorShown = !!this.error
    const hasCompleteTask = this.goals.some(({ tasks }) => tasks.some(({ deadline }) => deadline))
    // A form without any complete task can't be saved.
    if (wasErrorShown && hasCompleteTask) return true

    if (part === 'title') {
      // Saving the title opens the deadline, which is then saved, too.
      this.saveMilestone(task)
      if (this.error) return false
    }
    // An unchanged deadline isn't saved again, because that would delete `planned`, the site's own text for it.
    if (isDeadlineSaved(task)) this.closeTask()
    else this.saveDeadline(task)
    return !this.error
  }

  /** Saves the title of a task, then opens its deadline. */
  saveMilestone(task: TaskDraft): void {
    if (isEmpty(task.text)) return this.openTask(task, 'title', t('Please enter task title'))
    task.title = task.text
    this.openTask(task, 'deadline')
  }

  /** Saves the deadline of a task and closes the task. If it was the last one, an empty task is added. */
  saveDeadline(task: TaskDraft): void {
    if (!validDeadline(joinDayParts(task.parts)))
      return this.openTask(task, 'deadline', t('Please enter valid task deadline'))
    task.deadline = { ...task.parts }
    task.planned = undefined
    const { tasks } = this.goals.find(({ tasks }) => tasks.includes(task))!
    if (tasks.at(-1)!.deadline) tasks.push(new TaskDraft())
    this.closeTask()
  }

  /** Returns a question for the member if they have entered something incomplete, which won't be sent. */
  getIncompleteWarning(): Sentence | undefined {
    const names = getIgnoredTitles(this.goals, this.isTeam).map(escapeHTML)
    if (names.length) return ['Go on without what is not complete yet?\n%s', names.join('\n')]
  }

  /** Returns a question for the member if a plan would replace what they have entered. */
  getReplaceQuestion(): English | undefined {
    // A team keeps its goals, and gets the plan as a further one.
    if (this.isTeam) return
    const entered = { ...this.goals[0]! }
    // The photo of another plan doesn't count, because it comes back if the member chooses that plan again.
    const hasPlanPhoto = !!entered.photo?.id
    if (hasPlanPhoto) entered.photo = undefined
    if (!isUntouched(entered)) return 'This plan will take the place of what you have entered.'
  }

  /**
   * Puts a plan into the form. A team gets it as a further goal, unless the first goal is still empty. Then the plan replaces
   * that goal, but not the choice of who can see it.
   */
  adoptPlan(plan: object): void {
    const goal = toGoalDraft(plan)
    const first = this.goals[0]!
    // If the plan has no photo, a personal goal keeps the one that the member has picked, but not that of another plan.
    if (!this.isTeam && !first.photo?.id) goal.photo ??= first.photo
    const isFurtherGoal = this.isTeam && !isUntouched(first)
    if (isFurtherGoal) this.goals.push(goal)
    else this.goals[0] = { ...goal, iPrivacy: first.iPrivacy }
    this.closeTask()
  }
}
