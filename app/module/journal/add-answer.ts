import { unescapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'
import { getEntryFields } from './entry-fields'

/** The form for answering the question of a notification. The answer is saved as an entry of the journal. */
export default formScreen(({ iId }) => ({
  title: 'New Entry',
  isSheet: true,
  load: {
    api: 'goal/journalGetQuestion',
    data: { iId },
    method: 'get',
    failText: 'Can not get data from server',
    isOptional: true,
  },
  data: { sType: 'self_examination', iId },
  fill: ({ title }) => ({ sTitle: unescapeHTML(title), sDescription: '' }),
  fields: (_data, { title }) => getEntryFields({ isTitleLocked: !isEmpty(title), isAnswer: true }),
  api: 'goal/journalAdd',
  next: '#/app/goal/journals',
}))
