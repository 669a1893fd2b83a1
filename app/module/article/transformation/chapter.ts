import { Model } from '@/global/base/item/model'
import { type Count, type Flag, type Id, isSet, type Text } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { Article } from '../article'

/** Where a chapter stands in the weekly course. */
export interface ChapterPlace {
  isIntroduction?: Flag
  iChapter?: Count
  iWeek?: Count
}

export const toChapter = (id: unknown): string => toAddress('transformation', id)

/** A chapter in the list of all. */
export class ListedChapter extends Model implements ChapterPlace {
  override idAttribute = 'id'
  override sModelType = 'transformation'

  declare isIntroduction?: Flag
  declare iChapter?: Count
  declare iWeek?: Count
  /** The member may read it. */
  declare active?: Flag
  /** What it's about, as markup, for as long as it's locked. */
  declare sBody?: Text

  isOpen(): boolean {
    return isSet(this.active)
  }
  override getUrl(): string {
    return this.isOpen() ? toChapter(this.getId()) : ''
  }
}

export class Chapter extends Article implements ChapterPlace {
  declare isIntroduction?: Flag
  declare iChapter?: Count
  declare iWeek?: Count
  declare question?: Text
  /** The member's answer, as markup. */
  declare anwser?: Text
  /** The question's id, and that of the journal's entry with the answer. */
  declare selfExaminationId?: Id
  declare iJournalId?: Id
}
