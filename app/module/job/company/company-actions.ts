import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { readText } from '@/global/request/values'
import { openMailApp } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Reply } from '@/global/request/reply'
import type { Company } from './company'

const unfollow = {
  text: 'Unfollow',
  api: 'vtjobposting/unfollow_company',
  toast: (reply: Reply) => reply.message || t('Unfollowed successfully'),
} as const

/** The actions in a company's menu, in lists and on the company's own page. */
export class CompanyActions extends ItemController<Company> {
  /** The menu of the company's own page (`isPage`) also has the actions for the company's managers. */
  override getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    const email = readText(item.aContact?.email)
    return [
      { text: 'Share', run: this.onItemShare, show: item.canShare() },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      {
        text: 'Follow',
        api: 'vtjobposting/follow_company',
        toast: reply => reply.message || t('Followed successfully'),
        show: !isOwner && !item.isFollowing(),
      },
      { ...unfollow, show: !isOwner && item.isFollowing() },
      { text: 'Contact', run: () => openMailApp(email), show: !isOwner && email },
      ...(isPage ? this.getManagerActions() : []),
    ]
  }

  private getManagerActions(): ItemAction[] {
    const { item } = this
    const to = (...path: string[]) => toAddress('vtjobposting_company', item.getId(), ...path)
    return [
      {
        text: 'View Applications',
        address: toAddress('vtjobposting_applications', item.getId()),
        show: item.bCanViewApplications,
      },
      { text: 'Manage Posted Jobs', address: to('posted_jobs'), show: item.bCanManagePostedJobs },
      { text: 'Edit Company Info', address: to('edit'), show: item.canEdit() },
      {
        text: 'Close Company',
        api: 'vtjobposting/close_company',
        ask: 'Are you sure that you want to close this company? It will force the company to be hidden.',
        toast: false,
        show: item.bCanClose,
      },
      this.deletion({
        text: 'Delete Company',
        api: 'vtjobposting/delete_company',
        // The app needs nothing from the response, so even an empty one counts as success.
        replyNeeds: 'nothing',
        ask: 'Are you sure that you want to delete this company? All of the information and the jobs belonging to this company will be erased.',
        show: item.canDelete(),
      }),
    ]
  }

  getRowActions(view: 'all' | 'my' | 'following'): ItemAction[] {
    if (view === 'my') return this.getManagerActions()
    // A company that the member no longer follows leaves this list.
    if (view === 'following') return [{ ...unfollow, next: this.leave }]
    return [{ text: 'View All Jobs', address: this.item.getUrl() + '/jobs' }]
  }
}
