import { readText } from '@/global/request/values'
import { Goal } from '../model/goal'

/** Something that happened in a team, as a row that leads to the goal it is about. */
export class TeamEvent extends Goal {
  /**
   * Events have no id. Several may concern the same goal in the same second, such as the tasks of a new goal, so the
   * key contains the message. Link texts are left out of it, because they are names, which may change.
   */
  override cacheKey(): string {
    const words = readText(this.sMessage).replace(/>[^<]*<\/a>/gi, '')
    return [super.cacheKey(), this.getTimestamp(), this.sType, words].join()
  }
}
