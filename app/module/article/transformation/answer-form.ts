import { formScreen } from '@/global/ui/form/form-screen'
import { getEntryTextField } from '@/module/journal/entry-fields'

/** The form for the answer to a chapter's question. The answer is saved as an entry of the journal. */
export default formScreen(({ iSelf: iSequestionId, iJournalId = '' }) => ({
  title: 'Transformation',
  isSheet: true,
  isEdit: true,
  load: {
    api: 'goal/transformationItemEdit',
    data: { iJournalId, iSequestionId },
    method: 'get',
    failText: 'Can not get data from server',
  },
  // Defaults, because undefined fields would not be sent.
  fill: ({ title = '', description, iJournalId = '', iSequestionId }) => ({
    iJournalId,
    sTitle: title,
    sDescription: description,
    iSequestionId,
  }),
  fields: [getEntryTextField('Please write your answer.')],
  api: 'goal/transformationEdit',
}))
