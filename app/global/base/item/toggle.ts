import { watch } from 'vue'
import type { Reply } from '@/global/request/reply'
import { send, type SendOptions } from '@/global/request/send'
import { getItemKey } from '@/global/request/turns'
import { visits } from '@/global/visit/while-open'
import { setFieldsEverywhere } from './item-events'
import type { Model } from './model'
import { isSet, readInteger } from '@/global/request/values'

type Fields = Record<string, any>

/** Something that a member turns on and off for an item, such as a like or a follow. */
export interface Toggle<T extends object = any> {
  /** The requests that turn it on and off. They may be the same one, if `data` says which of the two is meant. */
  on: string
  off: string
  /** The item's field that is set while it's on. */
  flag: string
  /** The item's field with the number of members who have turned it on. */
  count?: string
  /** What is sent, if not the item's id and type. */
  data?: (item: T, isOn: boolean) => object
  /** What is turned off when this is turned on. For example, a like removes the member's dislike. */
  opposite?: Pick<Toggle, 'flag' | 'count'>
  options?: ToggleOptions
}
type ToggleOptions = Omit<SendOptions, 'record' | 'onSuccess'>

export const like: Toggle<Model> = {
  on: 'like/like',
  off: 'like/unlike',
  flag: 'bIsLiked',
  count: 'iTotalLike',
  opposite: { flag: 'bIsDisliked', count: 'iTotalDislike' },
}

export const dislike: Toggle<Model> = {
  on: 'like/dislike',
  off: 'like/removedislike',
  flag: 'bIsDisliked',
  count: 'iTotalDislike',
  opposite: { flag: 'bIsLiked', count: 'iTotalLike' },
}

/** A toggle of an item, from the first tap until the server has responded to all taps. */
interface PendingToggle {
  itemKey: unknown
  busyField: string
  /** The last values that the server has confirmed. They're shown again if a request fails. */
  serverFields: Fields
  pendingTaps: number
  /** Until this is called, a reload of the item doesn't bring back the old values. */
  stopWatching?: () => void
}
const pendingToggles = new Set<PendingToggle>()

type TapOptions = Required<Pick<SendOptions, 'busyField' | 'evenIfPending' | 'onSuccess'>>

function setToggle(item: Fields, { flag, count }: Pick<Toggle, 'flag' | 'count'>, isOn: boolean) {
  item[flag] = isOn
  if (count) item[count] = Math.max(readInteger(item[count]) + (isOn ? 1 : -1), 0)
}

/**
 * Updates an item optimistically: `showChange` sets its `fields` right away, and they're rolled back if the request
 * fails. The member can tap again before the response. `sendChange` must pass the options that it gets to the request.
 */
export async function updateOptimistically(
  item: object,
  fields: string[],
  showChange: () => void,
  sendChange: (options: TapOptions) => Promise<Reply | undefined>,
): Promise<Reply | undefined> {
  const record = item as Fields
  const readFields = () => Object.fromEntries(fields.map(field => [field, record[field]]))
  const busyField = `isProcessing_${fields.join('')}`
  const itemKey = getItemKey(item)
  const isSameToggle = (other: PendingToggle) => other.busyField === busyField && other.itemKey === itemKey
  // Only before the first tap, the fields surely show what the server has.
  const firstTap: PendingToggle = { itemKey, busyField, serverFields: readFields(), pendingTaps: 0 }
  const toggled = [...pendingToggles].find(isSameToggle) ?? firstTap
  pendingToggles.add(toggled)
  toggled.pendingTaps++
  toggled.stopWatching?.()
  showChange()
  const newFields = readFields()
  setFieldsEverywhere(record, newFields)
  // If the item is reloaded before the response, it may come with the old values, so the new ones are set again.
  toggled.stopWatching = watch(readFields, () => Object.assign(record, newFields), { flush: 'sync' })

  const storeServerFields = (reply: Reply) => {
    // Fields that the response lacks were saved as they're shown now.
    toggled.serverFields = Object.fromEntries(fields.map(field => [field, reply[field] ?? newFields[field]]))
  }
  // Turning it on and off may be the same request. Without `evenIfPending`, the second one would count as a double tap.
  const reply = await sendChange({ busyField, evenIfPending: true, onSuccess: storeServerFields })
  toggled.pendingTaps--
  if (toggled.pendingTaps > 0) return reply
  pendingToggles.delete(toggled)
  toggled.stopWatching()
  setFieldsEverywhere(record, toggled.serverFields)
  return reply
}

/**
 * Turns something on or off, and shows that right away. A second tap turns it back, even before the response.
 *
 *     const follow: Toggle<User> = { on: 'user/follow', off: 'user/unfollow', flag: 'bIsFollowing', … }
 *     <button @click="toggle(member, follow)">
 */
export function toggle<T extends object>(
  item: T,
  kind: Toggle<T>,
  options: ToggleOptions = {},
): Promise<Reply | undefined> {
  const { flag, count, opposite, data = (item: any) => item.getReference() } = kind
  const record = item as Fields
  const turnsOn = !isSet(record[flag])
  // Sorted, so that a like and a dislike have the same fields, and count as taps on the same toggle.
  const fields = [flag, count, opposite?.flag, opposite?.count].filter(field => field !== undefined).sort()
  const showChange = () => {
    setToggle(record, kind, turnsOn)
    if (turnsOn && opposite && isSet(record[opposite.flag])) setToggle(record, opposite, false)
  }
  const [openVisit] = visits.value
  const sendChange = (tapOptions: TapOptions) =>
    send(turnsOn ? kind.on : kind.off, data(item, turnsOn), {
      ...tapOptions,
      record,
      toast: false,
      isClosed: () => visits.value[0] !== openVisit,
      ...kind.options,
      ...options,
    })
  return updateOptimistically(item, fields, showChange, sendChange)
}
