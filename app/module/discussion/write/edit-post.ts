import { formScreen } from '@/global/ui/form/form-screen'
import type { Board } from '../board'
import { Post } from '../topic/post'
import { contentField, getPhotoField, withPhoto } from './fields'

interface Props {
  board: Board
  iPostId: string
}

export default formScreen(({ board, iPostId }: Props) => ({
  title: 'Edit Post',
  load: { api: `${board.prefix}/post_info`, method: 'get', data: { iPostId } },
  data: { iPostId, iDeletePhoto: 0 },
  fill: reply => ({ sBody: Post.from(reply).getBody() }),
  fields: ({ iDeletePhoto }, { sPhotoUrl }) => [
    contentField,
    {
      name: 'iDeletePhoto',
      label: 'This post has a photo attached. Do you want to delete it?',
      kind: 'tick',
      show: !!sPhotoUrl,
      // A new one can only take its place.
      change: data => void (data.photoPath = null),
    },
    getPhotoField(board, !sPhotoUrl || !!iDeletePhoto),
  ],
  ...withPhoto,
  api: `${board.prefix}/${board.requests.editPost}`,
}))
