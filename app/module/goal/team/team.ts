import { Model } from '@/global/base/item/model'
import type { Count, Flag, Id } from '@/global/request/values'

/** A team: members who pursue goals together. */
export class Team extends Model {
  override idAttribute = 'id'
  override sModelType = 'team_goal'

  declare sBackgroundUrl?: string
  /** Only the screens of the team itself get this field and those below. */
  declare stats?: Record<'iSmileyCount' | 'iCommentCount' | 'iCompletedTaskCount', Count>
  declare canEditRoadmap?: Flag
  /** The id of the team's discussion. */
  declare iIdDiscussion?: Id
  /** 1 for business, 2 for sports. */
  declare iCategory?: Count
}
