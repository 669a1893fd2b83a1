import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { toAddress } from '@/global/navigation/address'
import { SITE_MESSAGE } from '@/global/request/send'
import { getPerm } from '@/global/session/permissions'
import type { Classified } from './classified'

/** The actions in a listing's menu, in lists and on the listing's own page. */
export class ClassifiedActions extends ItemController<Classified> {
  override getActions(): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    const canEdit = isOwner && getPerm('classified.edit')
    const to = (form: string) => toAddress('classified', item.getId(), form)
    return [
      { text: 'Share', run: this.onItemShare },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      { text: 'Edit Listing', address: to('edit'), show: canEdit },
      {
        text: 'Open Listing',
        api: 'classified/open',
        // The response doesn't contain the changed listing.
        onSuccess: () => void (item.bIsClosed = false),
        show: canEdit && item.isClosed(),
      },
      {
        text: 'Close Listing',
        api: 'classified/close',
        onSuccess: () => void (item.bIsClosed = true),
        show: canEdit && !item.isClosed(),
      },
      { text: 'Add Photos', address: to('add-photos'), show: isOwner && getPerm('classified.photo') },
      this.deletion({
        text: 'Delete Listing',
        api: 'classified/delete',
        ask: 'Are you sure you want to delete this classified listing?',
        toast: SITE_MESSAGE,
        show: isOwner && getPerm('classified.delete'),
      }),
    ]
  }
}
