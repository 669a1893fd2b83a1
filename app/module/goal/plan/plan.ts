import { type Count, type Id, readTexts, type Text } from '@/global/request/values'
import { Goal } from '../model/goal'

/** The ids of the two categories of teams. */
const BUSINESS = '1'
const SPORTS = '2'

/** A ready-made goal with tasks that members can adopt. The screen that lists all plans is titled "Goal Maps". */
export class Plan extends Goal {
  declare photo?: Text
  declare milestones?: { title?: Text }[]
  declare iAdoptCount?: Count
  /** The ids of the plan's categories: `individual` for a personal goal, `group` for a team's. */
  declare aCategoryId?: { individual?: Id[]; group?: Id[] }

  declare private opened?: Record<string, boolean>

  /** The unfolded parts of the plan's card. Stored here, because changing the tab rebuilds the card. */
  getOpenedParts(): Record<string, boolean> {
    this.opened ??= {}
    return this.opened
  }

  getCategories(kind: 'individual' | 'group'): string[] {
    return readTexts(this.aCategoryId?.[kind])
  }

  /** The category for a new team that is created for this plan. Business comes first if the plan suits both. */
  getNewTeamCategory(): string {
    const categories = this.getCategories('group')
    const suitsBoth = categories.length === 2
    const isForBusiness = suitsBoth || categories[0] === BUSINESS
    return isForBusiness ? BUSINESS : SPORTS
  }
}
