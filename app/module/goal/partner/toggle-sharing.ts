import { toggle } from '@/global/base/item/toggle'
import type { Flag, Id } from '@/global/request/values'

const api = 'goal/updatePartnerGoal'

/**
 * Shares a goal with a partner, or stops sharing it. `item` is the record of the row with the switch: the goal in a list
 * of goals, the partner in a list of partners.
 */
export const toggleSharing = (item: { checked?: Flag }, between: { iGoalId: Id; iUserId: Id }) =>
  toggle(item, { on: api, off: api, flag: 'checked', data: (_item, bChecked) => ({ ...between, bChecked }) })
