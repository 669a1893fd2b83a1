import { formScreen } from '@/global/ui/form/form-screen'
import type { TopicBoard } from '../board'
import { TopicPost } from '../post/topic-post'
import { contentField, getPhotoField, withPhoto } from './fields'

interface Props {
  board: TopicBoard
  iPostId: string
}

export default formScreen(({ board, iPostId }: Props) => ({
  title: 'Edit Post',
  load: { api: `${board.apiPrefix}/post_info`, method: 'get', data: { iPostId }, replyNeeds: ['iPostId', 'sBody'] },
  data: { iPostId, iDeletePhoto: 0 },
  fill: reply => ({ sBody: TopicPost.from(reply).getBody() }),
  fields: ({ iDeletePhoto }, { sPhotoUrl: oldPhoto }) => [
    contentField,
    {
      name: 'iDeletePhoto',
      label: 'This post has a photo attached. Do you want to delete it?',
      kind: 'tick',
      show: !!oldPhoto,
      // A post can have only one photo. So a new one can be picked only while this box is ticked, and is removed again
      // when the box is unticked.
      onChange: data => void (data.photoPath = null),
    },
    getPhotoField(board, !oldPhoto || !!iDeletePhoto),
  ],
  ...withPhoto,
  api: `${board.apiPrefix}/${board.requests.editPost}`,
}))
