import { Model, type Person } from '@/global/base/item/model'
import { type Count, type Flag, type Id, isSet, readInteger, readList, type Text } from '@/global/request/values'

/** One of the answers. */
export interface PollOption {
  iOptionId?: Id
  sOptionTitle?: Text
  iTotalVote?: Count
  /** The share of all votes, as the site counts. */
  iPercent?: Count
  /** The member's own answer. */
  bViewerVoted?: Flag
}

export class Poll extends Model {
  override idAttribute = 'iPollId'
  override sModelType = 'poll'

  declare iPollId?: Id
  declare iTotalVote?: Count
  declare iTotalView?: Count
  declare bIsClosed?: Flag
  declare bCanVote?: Flag
  declare bIsVoted?: Flag
  declare aOptions?: PollOption[] | false | null
  /** Some of those who voted. */
  declare aVoters?: Person[] | false | null

  getVoteCount(): number {
    return readInteger(this.iTotalVote)
  }
  getViewCount(): number {
    return readInteger(this.iTotalView)
  }
  isClosed(): boolean {
    return isSet(this.bIsClosed)
  }
  /** The site may go on allowing it for a poll that its owner has closed. */
  canVote(): boolean {
    return isSet(this.bCanVote) && !this.isClosed()
  }
  isVoted(): boolean {
    return isSet(this.bIsVoted)
  }
  getOptions(): PollOption[] {
    return readList(this.aOptions)
  }
  getVoters(): Person[] {
    return readList(this.aVoters)
  }
}
