import { Model } from '@/global/base/item/model'
import { type Count, type Flag, firstText, type Id, readText, type Text } from '@/global/request/values'

/** A success partner of a goal. `checked` says whether the goal is shared with them. */
export interface GoalPartner {
  iUserId: Id
  sTitle: string
  imgIcon: string
  checked: Flag
}

/** A goal, either as a row of a list or with the further fields of its own screen. */
export class Goal extends Model {
  override idAttribute = 'id'
  override sModelType = 'goal'

  /** For example "60%". It's exactly "100%" once the goal is complete. */
  declare iCompletionShow?: string
  /** The same progress, as the width of the completion bar. Lists also show it as a text. */
  declare iCompletion?: string
  /** The quarter in which the progress lies, from 1 to 4. It decides the colour of the completion bar. */
  declare iCompletionDegree?: number
  /** The date that is shown in a list, formatted by the site. */
  declare sDateTime?: string
  declare is_owner?: Flag
  declare isMember?: Flag
  declare is_team?: Flag
  /** The goal was made from a plan. */
  declare iAdopt?: Flag
  /** The site marks the goal as a template. Like the tasks of a plan, its tasks have notes. */
  declare iTemplate?: Flag
  declare bAllowComment?: Flag
  /** "individual" for a personal goal, "group" for a team's. */
  declare sType?: string
  declare sStatus?: string
  declare sMessage?: Text
  /** The title on the goal's own screen. In lists it's `sTitle`. */
  declare title?: Text
  /** On the screen of a success partner: whether the goal is shared with them. */
  declare checked?: Flag
  /** The completion date. */
  declare year?: Count
  declare month?: Count
  declare day?: Count
  declare iTeamId?: Id
  declare partners?: GoalPartner[]

  override getTitle(): string {
    return firstText(this.title, this.sTitle)
  }

  /** The message as markup, with bold words in place of links, because the whole row is a link. */
  getMessageParsed(): string {
    return readText(this.sMessage).replace(/<a [^>]+>([^<]*)(?:<\/a>)+/gi, '<b>$1</b>')
  }

  /** The kind of a row among a team's recent activities. */
  getRecentType(): string {
    return this.sType || ''
  }
}
