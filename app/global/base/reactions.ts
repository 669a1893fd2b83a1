import type { Reply } from '@/global/request/reply'
import { send, type SendOptions } from '@/global/request/send'
import type { Model } from './Model'

const kinds = {
  like: { on: 'like/like', off: 'like/unlike', flag: 'bIsLiked', count: 'iTotalLike' },
  dislike: { on: 'like/dislike', off: 'like/removedislike', flag: 'bIsDisliked', count: 'iTotalDislike' },
} as const

const fields = ['bIsLiked', 'iTotalLike', 'bIsDisliked', 'iTotalDislike'] as const

/**
 * Likes or dislikes an item, or takes that back. The item shows it at once and returns to what it was when the site
 * refuses. Where an item allows dislikes, a choice can only be changed, not taken back.
 */
export async function react(
  item: Model,
  kind: keyof typeof kinds,
  options: SendOptions = {},
): Promise<Reply | undefined> {
  const chosen = kinds[kind]
  const other = kinds[kind === 'like' ? 'dislike' : 'like']
  const isOn = !item[chosen.flag]
  if (item.isProcessingLike || (item.bCanDislike && !isOn)) return

  const before = Object.fromEntries(fields.map(field => [field, item[field]]))
  const turn = ({ flag, count }: typeof chosen | typeof other, on: boolean) => {
    item[flag] = on
    item[count] = (Number(item[count]) || 0) + (on ? 1 : -1)
  }
  turn(chosen, isOn)
  if (isOn && item[other.flag]) turn(other, false)

  const data = { iItemId: item.getId(), sItemType: item.getType() }
  const reply = await send(isOn ? chosen.on : chosen.off, data, {
    ...options,
    on: item,
    busy: 'isProcessingLike',
    toast: false,
    undo: () => Object.assign(item, before),
  })
  for (const field of fields) if (reply && field in reply) item[field] = reply[field]
  return reply
}
