import { type Count, type Id, readTexts, type Text } from '@/global/request/values'
import { Goal } from '../model/goal'

/** A ready-made goal with its tasks, a "Goal Map", that members adopt. */
export class Plan extends Goal {
  declare photo?: Text
  declare milestones?: { title?: Text }[]
  declare iAdoptCount?: Count
  /** The ids of its categories as a member's own goal and as a team's. */
  declare aCategoryId?: { individual?: Id[]; group?: Id[] }

  declare private opened?: Record<string, boolean>

  /** What is unfolded on its card, also while another tab hides it, and after it was read again. */
  getOpened(): Record<string, boolean> {
    this.opened ??= {}
    return this.opened
  }

  getCategories(kind: 'individual' | 'group'): string[] {
    return readTexts(this.aCategoryId?.[kind])
  }

  /** The category of a team that is made for it. */
  getTeamCategory(): 1 | 2 {
    const { length, 0: first } = this.getCategories('group')
    return length === 2 || first === '1' ? 1 : 2
  }
}
