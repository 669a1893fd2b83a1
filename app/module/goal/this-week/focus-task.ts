import { Model } from '@/global/base/item/model'
import { type Flag, type Id, isSet, type Text } from '@/global/request/values'

/** A task that is due this week, of any goal of the member or of a team. */
export class FocusTask extends Model {
  override idAttribute = 'iMileId'
  override sModelType = 'goal_milestone'

  declare iMileId?: Id
  /** The id of the task's goal. Several tasks may have the same one. */
  declare iId?: Id
  declare sMileTitle?: Text
  declare deadline_txt?: string
  declare is_completed?: Flag

  override getId(): Id {
    return this.iMileId
  }

  isDone(): boolean {
    return isSet(this.is_completed)
  }
}
