import { Model } from '@/global/base/item/model'
import type { Count, Flag, Id } from '@/global/request/values'

/** A team: members who pursue goals together. */
export class Team extends Model {
  override idAttribute = 'id'
  override sModelType = 'team_goal'

  declare sBackgroundUrl?: string
  /** This field and the next ones are missing in lists of teams. Only the screens of a single team load them. */
  declare stats?: Record<'iSmileyCount' | 'iCommentCount' | 'iCompletedTaskCount', Count>
  declare canEditRoadmap?: Flag
  /** The id of the team's discussion. */
  declare iIdDiscussion?: Id
  /** 1 for business, 2 for sports. */
  declare iCategory?: Count
}
