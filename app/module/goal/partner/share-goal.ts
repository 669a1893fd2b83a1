import { toggle } from '@/global/base/item/toggle'
import type { Flag, Id } from '@/global/request/values'

const api = 'goal/updatePartnerGoal'

/**
 * Lets a partner see a goal, or no longer. `item` is the row with the switch: the goal in a list of goals, the partner
 * in a list of partners.
 */
export const shareGoal = (item: { checked?: Flag }, between: { iGoalId: Id; iUserId: Id }) =>
  toggle(item, { on: api, off: api, flag: 'checked', data: (_item, bChecked) => ({ ...between, bChecked }) })
