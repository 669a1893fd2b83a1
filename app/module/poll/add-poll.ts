import { readInteger } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { isEmpty } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'
import { getPrivacyFields } from '@/global/ui/form/privacy-fields'
import AnswerFields from './answer-fields.vue'

/** The form that creates a poll. Afterwards, only the poll's privacy can be changed. */
export default formScreen(() => ({
  title: 'Add Poll',
  load: { api: 'poll/formadd' },
  // Searches find the poll.
  data: { iSearch: 1 },
  fields: (_data, { iMaxOptions, ...choices }) => [
    {
      name: 'sTitle',
      label: 'Poll Title',
      placeholder: 'Title',
      initial: '',
      validate: title => isEmpty(title) && 'Poll title is required.',
    },
    { name: 'sDescription', label: 'Description', placeholder: 'Description', kind: 'long', initial: '' },
    ...getPrivacyFields(choices),
    {
      name: 'aOptions',
      label: 'Possible Answers',
      kind: AnswerFields,
      initial: ['', ''],
      inputProps: { max: readInteger(iMaxOptions) || undefined },
      validate: (answers: string[]) => answers.some(isEmpty) && 'Answer can not be empty!',
    },
  ],
  api: 'poll/create',
  next: ({ iPollId }) => (iPollId ? toAddress('poll', iPollId) : '#/app/polls/my'),
}))
