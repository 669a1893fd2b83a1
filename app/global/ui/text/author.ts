import type { Model } from '@/global/base/item/model'
import { toAddress } from '@/global/navigation/address'
import { plainText } from '@/global/text/markup'

/** Whose an item is, to be drawn as text and as a link. */
export function readAuthor(item: Model): { name: string; url?: string } {
  const { type = item.getPosterType(), id = item.getPosterId() } = item.user ?? {}
  return { name: plainText(item.getPosterTitle()), url: id ? toAddress(type, id) : undefined }
}
