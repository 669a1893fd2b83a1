import { toggle } from '@/global/base/item/toggle'
import type { Flag, Id } from '@/global/base/item/values'
import type { SendOptions } from '@/global/request/send'
import { t } from '@/global/language/language'

const api = 'goal/updatePartnerGoal'

/** Turns whether a partner sees a goal. The switch stands beside either of the two, whose record holds it. */
export const shareGoal = (item: { checked?: Flag }, between: { iGoalId: Id; iUserId: Id }, options: SendOptions) =>
  toggle(
    item,
    { on: api, off: api, flag: 'checked', data: (_item, bChecked) => ({ ...between, bChecked }) },
    { everyTap: true, failText: t('Cannot load data from server'), ...options },
  )
