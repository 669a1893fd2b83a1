import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import type { Id } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { $http2 } from '@/global/request/http2'
import { Refusal, type Reply } from '@/global/request/reply'
import { getPerm } from '@/global/session/permissions'
import type { Poll, PollOption } from './poll'

/** The actions in a poll's menu, and voting. */
export class PollActions extends ItemController<Poll> {
  /** The id of the answer for which the member has just voted, while the request is pending. */
  pendingAnswer?: Id

  override getActions(): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    const canEdit = isOwner && getPerm('poll.edit')
    return [
      { text: 'Share', run: this.onItemShare },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      {
        text: 'Open Poll',
        api: 'poll/open',
        ask: 'Are you sure that you want to open this poll?',
        toast: false,
        onSuccess: () => void (item.bIsClosed = false),
        show: canEdit && item.isClosed(),
      },
      {
        text: 'Close Poll',
        api: 'poll/close',
        ask: 'Are you sure that you want to close this poll?',
        toast: false,
        onSuccess: () => void (item.bIsClosed = true),
        show: canEdit && !item.isClosed(),
      },
      { text: 'Edit Privacy', address: toAddress('polls', 'edit', item.getId()), show: canEdit },
      this.deletion({
        text: 'Delete Poll',
        api: 'poll/delete',
        ask: 'Are you sure that you want to delete this poll?',
        show: isOwner && getPerm('poll.delete'),
      }),
    ]
  }

  /** Votes for an answer. Returns true if the site has counted the vote. */
  async vote(option: PollOption): Promise<boolean> {
    const { item } = this
    if (!item.canVote() || this.pendingAnswer) return false
    this.pendingAnswer = option.iOptionId
    const reply = await this.changeItem({
      api: 'poll/vote',
      data: { iOptionId: option.iOptionId },
      toast: 'Voted successfully.',
      request: this.sendVote,
    })
    this.pendingAnswer = undefined
    return !!reply
  }

  private async sendVote(vote: object): Promise<Reply> {
    try {
      return await $http2.post('poll/vote', vote)
    } catch (error) {
      // A refusal may come with the poll's current answers and results.
      if (error instanceof Refusal) this.item.merge(error.reply.result)
      throw error
    }
  }
}
