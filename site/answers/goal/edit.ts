import { parseDay, toIsoDay } from '../../content/days.ts'
import { goalsOf } from '../../content/goals.ts'
import { isNew } from '../../content/per-site.ts'
import { requireItem, type SitePart } from '../../site.ts'

const createSummaryFields = (isNew: boolean) => [
  {
    id: 'why',
    title: 'Why is this goal important to you?',
    value: isNew ? '' : 'I want to feel well & light.',
    req: 1,
    iOrder: 1,
  },
  { id: 'reward', title: 'How will you reward yourself?', value: '', req: 0, iOrder: 2 },
  {
    id: 'help',
    title: 'Who or what can help you when it becomes difficult?',
    value: isNew ? '' : 'Ana\nMarco',
    req: '',
    iOrder: 3,
  },
]

const questions = [
  'What have you learned about yourself since you began?',
  'What held you up?',
  'What will you do differently from now on?',
]

const edit: SitePart = site => {
  const goals = goalsOf(site)
  const summaries = new Map<number, object[]>()
  const examinations = new Map<number, object[]>()
  /** The ids of the goals about which the member gets no notifications. */
  const mutedGoals = new Set<number>()
  const withGoal = requireItem(({ iGoalId }) => goals.find(({ id }) => id === Number(iGoalId)))

  return {
    requests: {
      'goal/goalEditSummary': withGoal(({ id }) => ({ fields: summaries.get(id) ?? createSummaryFields(isNew(id)) })),
      'goal/goalSaveSummary': withGoal(({ id }, { data }) => void summaries.set(id, data.aFields)),
      'goal/goalSavePhoto': withGoal((goal, { files }) => void (goal.photo = files[0]!.url)),
      'goal/goalSaveDate': withGoal((goal, { data }) => void (goal.day = toIsoDay(parseDay(data.date)))),
      'goal/formEditNotification': withGoal(({ id }) => ({ bIsAgree: mutedGoals.has(id), iTemplateId: 3 })),
      'goal/editGoalNotification': withGoal(({ id }, { data }) => {
        mutedGoals.delete(id)
        if (data.bIsAgree) mutedGoals.add(id)
      }),
      'goal/goalSelf': withGoal(({ id }) => ({
        count: questions.length,
        fields: examinations.get(id) ?? questions.map((title, i) => ({ number: i + 1, title, value: '' })),
      })),
      'goal/goalSaveExamination': withGoal(({ id }, { data }) => void examinations.set(id, data.aFields)),
    },
  }
}

export default edit
