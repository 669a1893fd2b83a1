import type { English } from '@/global/language/language'
import { isEmpty } from '@/global/text/validator'
import { isComplete } from '../goal-body'
import type { GoalDraft } from '../goal-draft'

/** The choices of a schedule, and what is shown before each is made. The site expects the `options` in English. */
export const choices = {
  weekday: { unset: 'Day of the Week', options: ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday'] },
  day: { unset: 'Day', options: numbersUpTo(31) },
  month: {
    unset: 'Month',
    options: [
      ...['January', 'February', 'March', 'April', 'May', 'June', 'July'],
      ...['August', 'September', 'October', 'November', 'December'],
    ],
  },
  hour: { unset: 'Time of Day', options: numbersUpTo(12) },
  half: { unset: '', options: ['AM', 'PM'] },
} as const
export type ChoiceName = keyof typeof choices

/** The numbers from 1 to `last` as texts. They have the type of the other choices, although they aren't translated. */
function numbersUpTo(last: number): English[] {
  return Array.from({ length: last }, (_, i) => `${i + 1}` as English)
}

/** How often questions are asked. */
export interface Rhythm {
  title: English
  /** The names of the site's fields for the questions and for the schedule. */
  fields: [questions: string, schedule: string]
  /** The schedule as a sentence, in which each "%s" is one of the `choices`. */
  says: English
  choices: ChoiceName[]
}

export const allRhythms = [
  {
    title: 'Weekly Questions',
    fields: ['aWeekly', 'tWeekly'],
    says: '%s at %s %s',
    choices: ['weekday', 'hour', 'half'],
  },
  {
    title: 'Monthly Questions',
    fields: ['aMonthly', 'tMonthly'],
    says: 'Last %s of every month at %s %s',
    choices: ['weekday', 'hour', 'half'],
  },
  {
    title: 'Quarterly Questions',
    fields: ['aQuarterly', 'tQuarterly'],
    says: 'Last %s of every third month at %s %s',
    choices: ['weekday', 'hour', 'half'],
  },
  {
    title: 'Annual Questions',
    fields: ['aAnnually', 'tAnnually'],
    says: '%s of %s at %s %s',
    choices: ['day', 'month', 'hour', 'half'],
  },
] as const satisfies Rhythm[]

/** The questions of one rhythm, and when they are asked. */
export class Questions {
  /** The member can untick questions. Only the chosen ones are sent. */
  list: { text: string; isChosen: boolean }[] = []
  /** A new question that isn't added yet. */
  text = ''
  schedule: Record<ChoiceName, string> = { weekday: '', day: '', month: '', hour: '', half: 'AM' }
}

/**
 * Questions that the site regularly asks a new team, or the members of some of the team's goals. The site calls them
 * "Pathlyn".
 */
export class Series {
  isForTeam = false
  /**
   * The chosen goals, as indexes into the list of all goals of the team. That list includes incomplete goals, and never
   * changes its order.
   */
  goals: number[] = []
  /** The questions for each of `allRhythms`, in the same order. */
  rhythms = allRhythms.map(() => new Questions())
}

export const addQuestion = ({ list }: Questions, text: string) => void list.push({ text, isChosen: true })

/** Adds a question that was typed but not added yet. */
export function addTypedQuestion(questions: Questions): void {
  if (!isEmpty(questions.text)) addQuestion(questions, questions.text)
  questions.text = ''
}

/** The schedule as the site expects it, such as "Monday_9_AM". Empty if a part is missing. */
function toScheduleField({ schedule }: Questions, rhythm: Rhythm): string {
  const parts = rhythm.choices.map(name => schedule[name])
  return parts.every(Boolean) ? parts.join('_') : ''
}

/** Says for each goal that is sent whether it was chosen, such as "0_N" and "1_Y". Empty if none was chosen. */
function toGoalFlags(series: Series, goals: GoalDraft[]): string[] {
  const marked = goals.map((goal, place) => ({ goal, mark: series.goals.includes(place) ? 'Y' : 'N' }))
  // Incomplete goals aren't sent, so the others are numbered without them.
  const complete = marked.filter(({ goal }) => isComplete(goal))
  const isAnyChosen = complete.some(({ mark }) => mark === 'Y')
  return isAnyChosen ? complete.map(({ mark }, i) => `${i}_${mark}`) : []
}

function toSeriesBody(series: Series, goals: GoalDraft[]): object {
  const body: Record<string, unknown> = {
    iForTeam: Number(series.isForTeam),
    aForGoal: toGoalFlags(series, goals),
  }
  allRhythms.forEach((rhythm, i) => {
    const [questionsField, scheduleField] = rhythm.fields
    const questions = series.rhythms[i]!
    body[questionsField] = questions.list.filter(({ isChosen }) => isChosen).map(({ text }) => text)
    body[scheduleField] = toScheduleField(questions, rhythm)
  })
  return body
}

export const toSeriesFields = (series: Series[], goals: GoalDraft[]) =>
  Object.fromEntries(series.map((one, i) => [`pathlyn_${i + 1}`, toSeriesBody(one, goals)]))
