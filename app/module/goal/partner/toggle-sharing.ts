import { toggle } from '@/global/base/item/toggle'
import type { Flag, Id } from '@/global/request/values'

const api = 'goal/updatePartnerGoal'

/**
 * Shares a goal with a partner, or stops sharing it. `item` is the row with the switch: a goal on the partner's screen, or a
 * partner on the goal's.
 */
export const toggleSharing = (item: { checked?: Flag }, between: { iGoalId: Id; iUserId: Id }) =>
  toggle(item, { on: api, off: api, flag: 'checked', data: (_item, bChecked) => ({ ...between, bChecked }) })
