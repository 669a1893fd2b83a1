import type { English } from '@/global/language/language'
import { isEmpty } from '@/global/text/validator'
import { isComplete } from '../goal-body'
import type { GoalDraft } from '../goal-draft'

/** What a schedule is picked from. The site knows the English words; only what is shown of them is translated. */
export const choices = {
  weekday: { unset: 'Day of the Week', options: ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday'] },
  day: { unset: 'Day', options: count(31) },
  month: {
    unset: 'Month',
    options: [
      ...['January', 'February', 'March', 'April', 'May', 'June', 'July'],
      ...['August', 'September', 'October', 'November', 'December'],
    ],
  },
  hour: { unset: 'Time of Day', options: count(12) },
  half: { unset: '', options: ['AM', 'PM'] },
} as const
export type ChoiceName = keyof typeof choices

/** A number is the same in all languages, and so are the words that the site knows. */
function count(last: number): English[] {
  return Array.from({ length: last }, (_, i) => `${i + 1}` as English)
}

/** How often questions are put. The schedule reads like a sentence with a choice in each place. */
export const rhythms = [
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

export interface Rhythm {
  title: English
  /** The site's fields for its questions and its schedule. */
  fields: [questions: string, schedule: string]
  says: English
  choices: ChoiceName[]
}

/** The questions of one rhythm, and when they're put. */
export class Questions {
  list: { text: string; isChosen: boolean }[] = []
  /** A new question that isn't added yet. */
  text = ''
  schedule: Record<ChoiceName, string> = { weekday: '', day: '', month: '', hour: '', half: 'AM' }
}

/** Check-in questions for some of a new team's goals, or for the entire team. */
export class Series {
  isForTeam = false
  /** The places of the chosen goals among all of the team's, complete or not: there none of them ever moves. */
  goals: number[] = []
  rhythms = rhythms.map(() => new Questions())
}

export const addQuestion = ({ list }: Questions, text: string) => void list.push({ text, isChosen: true })

/** Adds what still stands in the box for a new one. */
export function takeQuestion(questions: Questions): void {
  if (!isEmpty(questions.text)) addQuestion(questions, questions.text)
  questions.text = ''
}

/** Empty as long as a part of it is missing. */
function writeSchedule({ schedule }: Questions, rhythm: Rhythm): string {
  const parts = rhythm.choices.map(name => schedule[name])
  return parts.every(Boolean) ? parts.join('_') : ''
}

/** The site counts only the goals that are sent. */
function writeGoals({ goals }: Series, all: GoalDraft[]): string[] {
  const marks = all.flatMap((goal, place) => (isComplete(goal) ? (goals.includes(place) ? 'Y' : 'N') : []))
  return marks.includes('Y') ? marks.map((mark, i) => `${i}_${mark}`) : []
}

const writeSeries = (series: Series, goals: GoalDraft[]) => ({
  iForTeam: Number(series.isForTeam),
  aForGoal: writeGoals(series, goals),
  ...Object.fromEntries(
    rhythms.flatMap((rhythm, i) => {
      const [list, time] = rhythm.fields
      const questions = series.rhythms[i]!
      const chosen = questions.list.filter(({ isChosen }) => isChosen).map(({ text }) => text)
      return [
        [list, chosen],
        [time, writeSchedule(questions, rhythm)],
      ]
    }),
  ),
})

export const writeAllSeries = (series: Series[], goals: GoalDraft[]) =>
  Object.fromEntries(series.map((one, i) => [`pathlyn_${i + 1}`, writeSeries(one, goals)]))
