import { readText } from '@/global/request/values'
import { Goal } from '../model/goal'

/** Something that happened in a team, as a row that leads to the goal it is about. */
export class TeamEvent extends Goal {
  /**
   * It has no id of its own, and several may be about the same goal, also in one second, as with the tasks of a new one. The
   * names in its links may change.
   */
  override cacheKey(): string {
    const words = readText(this.sMessage).replace(/>[^<]*<\/a>/gi, '')
    return [super.cacheKey(), this.getTimestamp(), this.sType, words].join()
  }
}
