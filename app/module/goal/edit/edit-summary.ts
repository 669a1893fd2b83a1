import { readInteger, readList } from '@/global/request/values'
import { plainText } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { editGoalPart } from './edit-goal-part'

/**
 * The form for the summary of a goal. The site defines its fields, and gets them back with the new texts. In the form,
 * the name of each field is its index.
 */
export default editGoalPart(({ iGoalId }) => ({
  title: 'Edit Goal Summary',
  isEdit: true,
  load: { api: 'goal/goalEditSummary' },
  fill(reply) {
    const aFields = readList(reply.fields)
    const valuesByIndex = Object.fromEntries(aFields.map(({ value }, i) => [i, value]))
    return { aFields, ...valuesByIndex }
  },
  fields: ({ aFields }) =>
    readList(aFields).map(({ title, req }, i) => {
      const label = plainText(title)
      const isRequired = readInteger(req) !== 0
      return {
        name: String(i),
        label: ['%s', label],
        placeholder: ['%s', label],
        kind: 'markup',
        validate: value => isRequired && isEmpty(value) && ['Please input Required field (%s)', label],
      }
    }),
  api: 'goal/goalSaveSummary',
  body: ({ aFields, ...values }) => ({
    iGoalId,
    aFields: readList(aFields).map((field, i) => ({ ...field, value: values[i] })),
  }),
  sendOptions: { replyNeeds: 'nothing', failText: 'Cannot save summary' },
}))
