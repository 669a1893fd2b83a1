import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import type { Id } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { $http2 } from '@/global/request/http2'
import { ifRefused } from '@/global/request/reply'
import { getPerm } from '@/global/session/permissions'
import type { Poll, PollOption } from './poll'

/** What can be done with a poll, in a list or on its own screen. */
export class PollActions extends ItemController<Poll> {
  /** The answer that is on its way to the site. */
  chosen?: Id

  override getActions(): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    const canEdit = isOwner && getPerm('poll.edit')
    const close = (isClosed: boolean) => ({
      api: isClosed ? 'poll/close' : 'poll/open',
      toast: false as const,
      whenDone: () => void (item.bIsClosed = isClosed),
      show: canEdit && item.isClosed() !== isClosed,
    })
    return [
      { text: 'Share', run: this.onItemShare },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      { text: 'Open Poll', ask: 'Are you sure that you want to open this poll?', ...close(false) },
      { text: 'Close Poll', ask: 'Are you sure that you want to close this poll?', ...close(true) },
      { text: 'Edit Privacy', address: toAddress('polls', 'edit', item.getId()), show: canEdit },
      this.deletion({
        text: 'Delete Poll',
        api: 'poll/delete',
        ask: 'Are you sure that you want to delete this poll?',
        show: isOwner && getPerm('poll.delete'),
      }),
    ]
  }

  /** Answers whether the site has counted it. */
  async vote(option: PollOption): Promise<boolean> {
    const { item } = this
    if (!item.canVote() || this.chosen) return false
    this.chosen = option.iOptionId
    const refused = ifRefused(refusal => {
      // It may tell as well how the poll stands.
      item.merge(refusal.reply.result)
      throw refusal
    })
    const reply = await this.change({
      api: 'poll/vote',
      data: { iOptionId: option.iOptionId },
      toast: 'Voted successfully.',
      via: data => $http2.post('poll/vote', data).catch(refused),
    })
    this.chosen = undefined
    return !!reply
  }
}
