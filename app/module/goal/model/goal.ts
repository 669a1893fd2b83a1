import { Model } from '@/global/base/item/model'
import { type Count, type Flag, firstText, type Id, readText, type Text } from '@/global/request/values'

/** Somebody who follows a goal, and whether it is shared with them. */
export interface GoalPartner {
  iUserId: Id
  sTitle: string
  imgIcon: string
  checked: Flag
}

/** A goal as a row of a list or, with tasks and partners, as its own screen. */
export class Goal extends Model {
  override idAttribute = 'id'
  override sModelType = 'goal'

  /** "60%"; exactly "100%" when the goal is complete. */
  declare iCompletionShow?: string
  /** The width of the completion bar. */
  declare iCompletion?: string
  declare iCompletionDegree?: number
  /** The day in a list, as the site writes it. */
  declare sDateTime?: string
  declare is_owner?: Flag
  declare isMember?: Flag
  declare is_team?: Flag
  declare iAdopt?: Flag
  declare iTemplate?: Flag
  declare bAllowComment?: Flag
  declare sType?: string
  declare sStatus?: string
  declare sMessage?: Text
  /** The title on the goal's own screen. */
  declare title?: Text
  /** In the list of a partner's goals: whether the partner sees it. */
  declare checked?: Flag
  /** When it is to be reached. */
  declare year?: Count
  declare month?: Count
  declare day?: Count
  declare iTeamId?: Id
  declare partners?: GoalPartner[]

  override getTitle(): string {
    return firstText(this.title, this.sTitle)
  }

  /** Markup in which links are highlighted words: the row around them is the link. */
  getMessageParsed(): string {
    return readText(this.sMessage).replace(/<a [^>]+>([^<]*)(?:<\/a>)+/gi, '<b>$1</b>')
  }

  getRecentType(): string {
    return this.sType || ''
  }
}
