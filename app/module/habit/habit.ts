import { Model } from '@/global/base/item/model'
import { type Count, readText, readTexts, type Text } from '@/global/request/values'
import { type Day, toDayKey } from './days'

/** The site's words for how a day of a habit is marked. */
export type HabitStatus = 'done' | 'canceled' | 'skiped' | 'new'

/** Something that a member wants to do every day. */
export class Habit extends Model {
  override idAttribute = 'id'
  override sModelType = 'habit'

  declare title?: Text
  /** The number of days in a row on which the habit was done, as the site counts them. */
  declare streak?: Count
  /** The marks, by keys such as "habit_7_5_3_2027". Without any, the site sends this and `notes` as empty arrays. */
  declare weekMaps?: Record<string, HabitStatus>
  declare notes?: Record<string, string[]>

  override getTitle(): string {
    return readText(this.title)
  }

  private getKey(kind: 'habit' | 'note', day: Day): string {
    return `${kind}_${this.getId()}_${toDayKey(day)}`
  }

  getStatus(day: Day): HabitStatus {
    return this.weekMaps?.[this.getKey('habit', day)] ?? 'new'
  }
  setStatus(day: Day, status: HabitStatus): void {
    this.weekMaps = { ...this.weekMaps, [this.getKey('habit', day)]: status }
  }

  getNotes(day: Day): string[] {
    return readTexts(this.notes?.[this.getKey('note', day)])
  }
  addNote(day: Day, note: string): void {
    this.notes = { ...this.notes, [this.getKey('note', day)]: [note, ...this.getNotes(day)] }
  }
}
