import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { toAddress, toHref } from '@/global/navigation/address'
import type { Application, Note } from './application'

/** What the managers of a company can do with an application. */
export class ApplicationActions extends ItemController<Application> {
  override getActions(isPage = false): ItemAction[] {
    const { item } = this
    const id = item.getId()
    const name = item.getPosterTitle()
    return [
      { text: 'Add Note', address: toAddress(item.getType(), id, 'add_note', name), show: isPage },
      { text: 'View Video Resume', run: this.openVideoResume, show: item.bCanViewVideoResume },
      { text: 'View', address: item.getUrl(), show: !isPage },
      {
        text: 'Reject',
        api: 'vtjobposting/reject_application',
        ask: 'Are you sure you want to reject this application?',
        toast: false,
        show: item.bCanReject,
      },
      {
        text: 'Pass',
        api: 'vtjobposting/pass_application',
        ask: 'Are you sure you want to mark this application as passed?',
        toast: false,
        show: item.bCanPass,
      },
      {
        text: 'Message',
        address: toAddress('messages', 'add', 'vtjobposting', id, item.getPosterId(), name),
        // An applicant who has left the site has no id, and can't get messages.
        show: item.getPosterId(),
      },
      this.deletion({
        text: 'Delete',
        api: 'vtjobposting/delete_application',
        ask: 'Are you sure you want to delete this application?',
      }),
    ]
  }

  private openVideoResume(): void {
    const { item } = this
    const videoUrl = toHref(item.getVideoUrl())
    if (item.getVideoId()) this.goToPage(toAddress('video', item.getVideoId()))
    else if (videoUrl) this.goToPage(videoUrl)
    else void $modal.alert(t('Video resume not found'))
  }

  /** The note disappears at once, and comes back if the site refuses. */
  async deleteNote({ iNoteId }: Note): Promise<void> {
    const { item } = this
    item.setNoteHidden(iNoteId, true)
    await this.send(
      'vtjobposting/delete_note',
      { iNoteId },
      { undo: () => item.setNoteHidden(iNoteId, false), onSuccess: () => item.deleteNote(iNoteId) },
    )
  }
}
