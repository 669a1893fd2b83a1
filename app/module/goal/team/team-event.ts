import { Goal } from '../model/goal'

/** Something that happened in a team, as a row that leads to the goal it is about. */
export class TeamEvent extends Goal {
  /** It has no id of its own, and several are about the same goal. */
  override cacheKey(): string {
    return [super.cacheKey(), this.getTimestamp(), this.sType, this.sMessage].join()
  }
}
