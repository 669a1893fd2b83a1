import type { Reply } from '@/global/request/reply'
import { send, type SendOptions } from '@/global/request/send'
import { getOpenVisit } from '@/global/visit/while-open'
import type { Model } from './model'
import { type Fields, updateOptimistically } from './optimistic'
import { isSet, readInteger } from '@/global/request/values'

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

/** Returns the fields that change when something is turned on or off, with their new values. */
function getChangedFields(item: Fields, { flag, count }: Pick<Toggle, 'flag' | 'count'>, isOn: boolean): Fields {
  if (!count) return { [flag]: isOn }
  const difference = Number(isOn) - Number(isSet(item[flag]))
  return { [flag]: isOn, [count]: Math.max(readInteger(item[count]) + difference, 0) }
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
  const { flag, opposite, data = (item: any) => item.getReference() } = kind
  const turnsOn = !isSet((item as Fields)[flag])
  const getToggledFields = (fields: Fields) => ({
    ...getChangedFields(fields, kind, turnsOn),
    ...(opposite && getChangedFields(fields, opposite, !turnsOn && isSet(fields[opposite.flag]))),
  })
  const visit = getOpenVisit()
  return updateOptimistically(item, getToggledFields, () =>
    send(turnsOn ? kind.on : kind.off, data(item, turnsOn), {
      record: item,
      // Sorted, so that a like and a dislike have the same field, and are sent one after another.
      busyField: `isProcessing_${[flag, opposite?.flag].sort().join('')}`,
      // Turning it on and off may be the same request, and the second one would be ignored as a double tap.
      evenIfPending: true,
      toast: false,
      isClosed: () => getOpenVisit() !== visit,
      ...kind.options,
      ...options,
    }),
  )
}
