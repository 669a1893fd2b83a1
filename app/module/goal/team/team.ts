import { Model } from '@/global/base/item/model'
import type { Count, Flag, Id } from '@/global/request/values'

/** Members who pursue goals together. */
export class Team extends Model {
  override idAttribute = 'id'
  override sModelType = 'team_goal'

  declare sBackgroundUrl?: string
  /** This and all that follows is only there on the team's own screens. */
  declare stats?: Record<'iSmileyCount' | 'iCommentCount' | 'iCompletedTaskCount', Count>
  declare canEditRoadmap?: Flag
  /** The thread in which its members talk. */
  declare iIdDiscussion?: Id
  /** 1 for business, 2 for sports. */
  declare iCategory?: Count
}
