import { watch } from 'vue'
import type { Reply } from '@/global/request/reply'
import { getItemKey, send, type SendOptions } from '@/global/request/send'
import { visits } from '@/global/visit/while-open'
import { changeItem } from './item-events'
import type { Model } from './model'
import { isSet, readInteger } from '@/global/request/values'

type Fields = Record<string, any>

/** Something that a member turns on and off: like, follow, assign … How they differ is data. */
export interface Toggle<T extends object = any> {
  /** The requests that turn it on and off. They may be the same one, if `data` tells which way. */
  on: string
  off: string
  /** The item's field that is set while it's on. */
  flag: string
  /** The item's field that counts for how many members it's on. */
  count?: string
  /** What is sent, if not the item's id and type. */
  data?: (item: T, isOn: boolean) => object
  /** Turned off when this is turned on, as a dislike by a like. */
  opposite?: Pick<Toggle, 'flag' | 'count'>
  options?: SendOptions
}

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

/** While the site has yet to answer some taps: the fields as it knows them. */
interface Pending {
  thing: unknown
  busy: string
  known: Fields
  taps: number
  letGo?: () => void
}
const pending = new Set<Pending>()

function turn(item: Fields, { flag, count }: Pick<Toggle, 'flag' | 'count'>, isOn: boolean) {
  item[flag] = isOn
  if (count) item[count] = Math.max(readInteger(item[count]) + (isOn ? 1 : -1), 0)
}

/**
 * Shows at once what the member has chosen, in these fields, and returns to what the site knows if that refuses. Each tap
 * counts, also one that comes before the answer. `send` must pass on the options that it's given.
 */
export async function updateOptimistically(
  item: object,
  fields: string[],
  show: () => void,
  send: (options: Required<Pick<SendOptions, 'busy' | 'anew' | 'whenDone'>>) => Promise<Reply | undefined>,
): Promise<Reply | undefined> {
  const record = item as Fields
  const busy = `isProcessing_${fields.join('')}`
  const read = () => Object.fromEntries(fields.map(field => [field, record[field]]))
  const thing = getItemKey(item)
  const begun = [...pending].find(other => other.busy === busy && other.thing === thing)
  const state: Pending = begun ?? { thing, busy, known: read(), taps: 0 }
  pending.add(state)
  state.taps++
  state.letGo?.()
  show()
  const shown = read()
  changeItem(record, shown)
  // What is read before the answer may be older.
  state.letGo = watch(read, () => Object.assign(record, shown), { flush: 'sync' })

  const whenDone = (reply: Reply) => {
    state.known = Object.fromEntries(fields.map(field => [field, reply[field] ?? shown[field]]))
  }
  // Some are turned off by the very request that turns them on.
  const reply = await send({ busy, anew: true, whenDone })
  if (--state.taps) return reply
  pending.delete(state)
  state.letGo()
  changeItem(record, state.known)
  return reply
}

/**
 * Turns something on or off: a tap that comes before the answer turns it back.
 *
 *     const follow: Toggle<User> = { on: 'user/follow', off: 'user/unfollow', flag: 'bIsFollowing', … }
 *     <button @click="toggle(member, follow)">
 */
export function toggle<T extends object>(
  item: T,
  kind: Toggle<T>,
  options: SendOptions = {},
): Promise<Reply | undefined> {
  const [visit] = visits.value
  const { flag, count, opposite, data = (item: any) => item.getReference() } = kind
  const record = item as Fields
  const isOn = !isSet(record[flag])
  const fields = [flag, count, opposite?.flag, opposite?.count].filter(field => field !== undefined).sort()
  const show = () => {
    turn(record, kind, isOn)
    if (isOn && opposite && isSet(record[opposite.flag])) turn(record, opposite, false)
  }
  return updateOptimistically(item, fields, show, ({ whenDone, ...order }) =>
    send(isOn ? kind.on : kind.off, data(item, isOn), {
      ...order,
      toast: false,
      isClosed: () => visits.value[0] !== visit,
      ...kind.options,
      ...options,
      on: record,
      whenDone,
    }),
  )
}
