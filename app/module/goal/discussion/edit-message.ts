import { readText } from '@/global/request/values'
import { isBlank, removeTypingLeftovers } from '@/global/text/edited'
import { formScreen } from '@/global/ui/form/form-screen'
import MessageField from './message-field.vue'

interface Props {
  /** The id of the message. */
  iId: string
  /** The message answers a team's check-in questions. It may contain emoticons, so its markup is sent unchanged. */
  isCheckpoint?: boolean
}

export default formScreen(({ iId, isCheckpoint }: Props) => {
  let loadedText = ''
  return {
    title: 'Edit',
    load: { api: 'goal/actionItem', data: { iId }, method: 'get', failText: 'Can not get data from server' },
    fill({ body }) {
      loadedText = readText(body)
      return { sBody: loadedText }
    },
    fields: [
      {
        name: 'sBody',
        label: 'Type here to post a comment',
        kind: MessageField,
        labelInside: true,
        inputProps: { hasEmoticons: isCheckpoint },
        validate: text => isBlank(text) && 'Please enter your comment',
      },
    ],
    api: 'goal/actionSave',
    body({ sBody }) {
      const isSentUnchanged = isCheckpoint || sBody === loadedText
      return { iId, sBody: isSentUnchanged ? sBody : removeTypingLeftovers(sBody) }
    },
  }
})
