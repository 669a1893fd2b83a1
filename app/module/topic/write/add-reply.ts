import type { Field } from '@/global/base/form/form-settings'
import { Loader } from '@/global/base/load/loader'
import { isSet } from '@/global/request/values'
import { formScreen } from '@/global/ui/form/form-screen'
import type { TopicBoard } from '../board'
import { TopicPost } from '../post/topic-post'
import { contentField, getPhotoField, getWatchField, withPhoto } from './fields'
import QuotedPost from './quoted-post.vue'

interface Props {
  board: TopicBoard
  iTopicId: string
  iPostId?: string
}

/** The form for a reply to a topic. With `iPostId`, the reply quotes that post. */
export default formScreen(({ board, iTopicId, iPostId }: Props) => {
  const { apiPrefix, forms } = board
  const post = TopicPost.from({ iPostId })
  // The member can also reply if the quoted post was deleted. Without `onRefusal`, the form would close then.
  const quoted = iPostId
    ? new Loader(
        `${apiPrefix}/post_info`,
        { iPostId },
        { replyNeeds: 'any field', quiet: true, onRefusal: () => {}, onReply: reply => void post.merge(reply) },
      )
    : undefined
  return {
    title: iPostId ? forms.quote : 'Reply',
    load: { api: `${apiPrefix}/topic_info`, method: 'get', data: { iTopicId } },
    data: { iTopicId, iQuoteId: iPostId ?? forms.noQuote, sBody: '' },
    fill: topic => ({ iWatch: isSet(topic.bIsWatching) ? forms.ticks.on : forms.ticks.off }),
    fields: () => {
      const quote = {
        name: 'quote',
        label: 'Quote',
        kind: QuotedPost,
        inputProps: { post },
        show: quoted?.isReady,
      } satisfies Field
      return [
        ...(forms.beginsWithQuote ? [quote, contentField] : [contentField, quote]),
        getPhotoField(board),
        getWatchField(board),
      ]
    },
    ...withPhoto,
    api: `${apiPrefix}/post_reply`,
  }
})
