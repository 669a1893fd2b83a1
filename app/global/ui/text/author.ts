import type { Model } from '@/global/base/item/model'
import { toAddress } from '@/global/navigation/address'
import { plainText } from '@/global/text/markup'

/** The name of an item's author as plain text, and the address of their profile. */
export function readAuthor(item: Model): { name: string; url?: string } {
  const { type = item.getPosterType(), id = item.getPosterId() } = item.user ?? {}
  return { name: plainText(item.getPosterTitle()), url: id ? toAddress(type, id) : undefined }
}
