import { Model } from '@/global/base/item/model'
import { readText, type Text } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'

/**
 * An entry of the journal. It may also stand for a whole Check Point that was saved to the journal: the questions of
 * one week, with the member's answers.
 */
export class JournalEntry extends Model {
  override idAttribute = 'id'
  override sModelType = 'goal_journal'

  /** "journal", "self_examination" for the answer to a question, "goal_personal_checkpoint" for a whole Check Point. */
  declare type?: string
  declare title?: Text
  /** Markup. */
  declare description?: Text
  declare creation_date?: Text

  isCheckPoint(): boolean {
    return this.type === 'goal_personal_checkpoint'
  }
  override getTitle(): string {
    return readText(this.title)
  }
  override getUrl(): string {
    return toAddress('goal', 'journal', this.isCheckPoint() ? 'checkpoint' : 'detail', this.getId())
  }
}
