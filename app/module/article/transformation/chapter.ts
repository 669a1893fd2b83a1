import { Model } from '@/global/base/item/model'
import { type Count, type Flag, type Id, isSet, type Text } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { Article } from '../article'

/** A chapter's place in the weekly course. */
export interface ChapterPlace {
  isIntroduction?: Flag
  iChapter?: Count
  iWeek?: Count
}

export const toChapterAddress = (id: unknown): string => toAddress('transformation', id)

/** A chapter as a row of the list of chapters. */
export class ListedChapter extends Model implements ChapterPlace {
  override idAttribute = 'id'
  override sModelType = 'transformation'

  declare isIntroduction?: Flag
  declare iChapter?: Count
  declare iWeek?: Count
  /** The chapter is unlocked: the member may read it. */
  declare active?: Flag
  /** A description, shown while the chapter is locked. Markup. */
  declare sBody?: Text

  isOpen(): boolean {
    return isSet(this.active)
  }
  override getUrl(): string {
    return this.isOpen() ? toChapterAddress(this.getId()) : ''
  }
}

/** A chapter on its own screen, with its text and its question. */
export class Chapter extends Article implements ChapterPlace {
  declare isIntroduction?: Flag
  declare iChapter?: Count
  declare iWeek?: Count
  declare question?: Text
  /** The member's answer, as markup. The site spells the name like this. */
  declare anwser?: Text
  /** The ids of the question, and of the journal entry with the answer. */
  declare selfExaminationId?: Id
  declare iJournalId?: Id
}
