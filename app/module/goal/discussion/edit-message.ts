import { readText } from '@/global/base/item/values'
import { t } from '@/global/language/language'
import { isBlank, tidyEdited } from '@/global/text/edited'
import { formScreen } from '@/global/ui/form/form-screen'
import MessageField from './message-field.vue'

interface Props {
  /** The message. */
  iId: string
  /** It's part of a checkpoint: it may hold emoticons, and goes back just as it stands in the box. */
  isCheckpoint?: boolean
}

export default formScreen(({ iId, isCheckpoint }: Props) => {
  const failText = t('Can not get data from server')
  let came = ''
  return {
    title: 'Edit',
    load: { api: 'goal/actionItem', data: { iId }, method: 'get', failText },
    fill: ({ body }) => ({ sBody: (came = readText(body)) }),
    fields: [
      {
        name: 'sBody',
        label: 'Type here to post a comment',
        kind: MessageField,
        bare: true,
        input: { hasEmoticons: isCheckpoint },
        check: text => isBlank(text) && 'Please enter your comment',
      },
    ],
    api: 'goal/actionSave',
    body: ({ sBody }) => ({ iId, sBody: isCheckpoint || sBody === came ? sBody : tidyEdited(sBody) }),
    sending: { failText },
  }
})
