import { Model, type Person } from '@/global/base/item/model'
import { type Count, type Flag, type Id, isSet, readInteger, readList, type Text } from '@/global/request/values'

/** One of a poll's answers, with its result. */
export interface PollOption {
  iOptionId?: Id
  sOptionTitle?: Text
  iTotalVote?: Count
  /** This answer's share of all votes. */
  iPercent?: Count
  /** The signed-in member has voted for this answer. */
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
  /** Some of the members who have voted, not all. */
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
  /** Never true for a closed poll, even if the site's `bCanVote` is. */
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
