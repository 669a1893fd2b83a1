import { toRaw } from 'vue'
import type { Reply } from '@/global/request/reply'
import { send, type SendOptions } from '@/global/request/send'
import { changeItem } from './item-events'
import type { Model } from './model'
import { isSet, whole } from './values'

type Fields = Record<string, any>

/** Something that a member turns on and off: like, follow, assign … How they differ is data. */
export interface Toggle<T extends object = any> {
  /** The request for each way. Where one request serves both, `data` says which. */
  on: string
  off: string
  /** The item's field that holds it, and the one that counts how many did the same. */
  flag: string
  count?: string
  /** What goes along: the item's id and type unless the request has names of its own for them. */
  data?: (item: T, isOn: boolean) => object
  /** Turned off when this is turned on. */
  instead?: Pick<Toggle, 'flag' | 'count'>
  options?: SendOptions
}

/** These GETs change something: no kept reply may answer them. */
export const afresh: SendOptions = { method: 'get', cache: false }

export const like: Toggle<Model> = {
  on: 'like/like',
  off: 'like/unlike',
  flag: 'bIsLiked',
  count: 'iTotalLike',
  instead: { flag: 'bIsDisliked', count: 'iTotalDislike' },
}

const reference = (item: Model) => ({ iItemId: item.getId(), sItemType: item.getType() })

/** While the member's taps are ahead of the site: what it knows of the item's flags, and the newest tap's request. */
const ahead = new WeakMap<object, Record<string, { known: Fields; newest?: Promise<unknown> }>>()

/**
 * Turns something on or off. The item shows it at once and returns to what the site knows when that refuses. A second tap
 * meanwhile does nothing, unless `everyTap` lets each one through.
 *
 *     const follow: Toggle<User> = { on: 'user/follow', off: 'user/unfollow', flag: 'bIsFollowing', … }
 *     <button @click="toggle(member, follow)">
 */
export async function toggle<T extends object>(
  item: T,
  kind: Toggle<T>,
  options: SendOptions = {},
): Promise<Reply | undefined> {
  const { flag, count, data = reference as () => object, instead: other, on, off } = kind
  const record = item as Fields
  const isOn = !isSet(record[flag])
  const busy = `isProcessing_${[flag, other?.flag].sort().join('')}`
  const settings: SendOptions = { toast: false, busy, ...kind.options, ...options }
  if (!settings.everyTap && record[settings.busy || busy]) return

  const fields = [flag, count, other?.flag, other?.count].filter(field => field !== undefined)
  const read = () => Object.fromEntries(fields.map(field => [field, record[field]]))
  const states = ahead.get(toRaw(item)) ?? {}
  ahead.set(toRaw(item), states)
  const state = (states[flag] ??= { known: read() })

  const turn = (kind: Pick<Toggle, 'flag' | 'count'>, isOn: boolean) => {
    record[kind.flag] = isOn
    if (kind.count) record[kind.count] = Math.max(whole(record[kind.count]) + (isOn ? 1 : -1), 0)
  }
  turn(kind, isOn)
  if (isOn && other && isSet(record[other.flag])) turn(other, false)
  const shown = read()
  const show = (fields: Fields) => changeItem(record as Model, fields)
  show(shown)

  const isNewest = () => state.newest === sending
  const sending = send(isOn ? on : off, data(item, isOn), {
    ...settings,
    on: record,
    undo: () => isNewest() && show(state.known),
  })
  state.newest = sending
  const reply = await sending
  if (reply) {
    state.known = Object.fromEntries(fields.map(field => [field, field in reply ? reply[field] : shown[field]]))
    if (isNewest()) show(state.known)
  }
  if (isNewest()) delete states[flag]
  return reply
}
