import { formScreen } from '@/global/ui/form/form-screen'
import { getEntryText } from '@/module/journal/entry-form'

/** The answer to a chapter's question, which is kept in the journal. */
export default formScreen(({ iSelf, iJournalId = '' }) => ({
  title: 'Transformation',
  isSheet: true,
  load: {
    api: 'goal/transformationItemEdit',
    data: { iJournalId, iSequestionId: iSelf },
    method: 'get',
    failText: 'Can not get data from server',
  },
  // Undefined fields would not be sent.
  fill: ({ title = '', description, iJournalId = '', iSequestionId }) => ({
    iJournalId,
    sTitle: title,
    sDescription: description,
    iSequestionId,
  }),
  fields: [getEntryText('Please write your answer.')],
  api: 'goal/transformationEdit',
}))
