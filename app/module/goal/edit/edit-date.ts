import { formatForSite, joinDayParts, validDeadline } from '../model/deadline'
import DayParts from './day-parts.vue'
import { editGoalPart } from './edit-goal-part'

export default editGoalPart(({ iGoalId }) => ({
  title: 'Edit Completion Date',
  load: { api: 'goal/goalItem' },
  fill: ({ month, day, year }) => ({ date: { month, day, year } }),
  fields: [
    {
      name: 'date',
      label: 'Completion Date',
      kind: DayParts,
      validate: date => !validDeadline(joinDayParts(date)) && 'Please give valid Goal Completion Date.',
    },
  ],
  api: 'goal/goalSaveDate',
  body: ({ date }) => ({ iGoalId, date: formatForSite(joinDayParts(date), 'YYYY-MM-DD') }),
  sendOptions: { replyNeeds: 'nothing', failText: 'Cannot save completion date' },
}))
