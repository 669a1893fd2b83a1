import { readText } from '@/global/request/values'
import { Goal } from '../model/goal'

/** Something that happened in a team, as a row that leads to the goal it is about. */
export class TeamEvent extends Goal {
  /** It has no id of its own, and several are about the same goal. Its words change with that goal's name, its links don't. */
  override cacheKey(): string {
    const links = readText(this.sMessage).match(/<[^>]+>/g)
    return [super.cacheKey(), this.getTimestamp(), this.sType, links].join()
  }
}
