import { formScreen } from '@/global/ui/form/form-screen'
import { type TopicBoard, toBoardAddress } from '../board'
import { contentField, getPhotoField, getWatchField, withPhoto } from './fields'

interface Props {
  board: TopicBoard
  iParentId: string
}

export default formScreen(({ board, iParentId }: Props) => ({
  title: board.forms.newTopic,
  data: { [board.parentField]: iParentId, sTitle: '', sBody: '', iWatch: board.forms.ticks.on },
  fields: [
    {
      name: 'sTitle',
      label: 'Title',
      placeholder: 'Title',
      required: 'Title cannot be empty',
      validate: title => title.length > 64 && 'Please enter Title no more than 64 characters',
    },
    contentField,
    getPhotoField(board),
    getWatchField(board),
  ],
  ...withPhoto,
  api: `${board.apiPrefix}/${board.requests.newTopic}`,
  ...(board.forms.opensTopic && {
    next: ({ iTopicId }, form) => (iTopicId ? toBoardAddress(board, 'topic', { iTopicId }) : form.goBack()),
  }),
}))
