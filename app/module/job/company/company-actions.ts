import { type ItemAction, ItemActions } from '@/global/base/item/item-actions'
import { readText } from '@/global/base/item/values'
import { writeMail } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Company } from './company'

const unfollow = () => ({
  text: 'Unfollow',
  api: 'vtjobposting/unfollow_company',
  doneText: t('Unfollowed successfully'),
})

/** What can be done with a company. */
export class CompanyActions extends ItemActions<Company> {
  private readonly leave: () => unknown

  /** `leave` runs once the company has no place any more where it's shown. */
  constructor(item: Company, leave: () => unknown) {
    super(item)
    this.leave = leave
  }

  /** By anybody else. */
  getActions(): ItemAction[] {
    const { item } = this
    const isOwner = item.isOwner()
    const email = readText(item.aContact?.email)
    return [
      { text: 'Share', run: this.onItemShare, show: item.canShare() },
      { text: 'Report', run: this.onItemReport, show: !isOwner },
      {
        text: 'Follow',
        api: 'vtjobposting/follow_company',
        doneText: t('Followed successfully'),
        show: !isOwner && !item.isFollowing(),
      },
      { ...unfollow(), show: !isOwner && item.isFollowing() },
      { text: 'Contact', run: () => writeMail(email), show: !isOwner && email },
    ]
  }

  /** By whoever looks after it. */
  private getOwnerActions(): ItemAction[] {
    const { item } = this
    const to = (...path: string[]) => toAddress('vtjobposting_company', item.getId(), ...path)
    return [
      {
        text: 'View Applications',
        run: () => this.goToPage(toAddress('vtjobposting_applications', item.getId())),
        show: item.bCanViewApplications,
      },
      { text: 'Manage Posted Jobs', run: () => this.goToPage(to('posted_jobs')), show: item.bCanManagePostedJobs },
      { text: 'Edit Company Info', run: () => this.goToPage(to('edit')), show: item.canEdit() },
      {
        text: 'Close Company',
        api: 'vtjobposting/close_company',
        ask: 'Are you sure that you want to close this company? It will force the company to be hidden.',
        toast: false,
        show: item.bCanClose,
      },
      {
        text: 'Delete Company',
        api: 'vtjobposting/delete_company',
        isSilent: true,
        ask: 'Are you sure that you want to delete this company? All of the information and the jobs belonging to this company will be erased.',
        toast: false,
        next: this.leave,
        show: item.canDelete(),
        destructive: true,
      },
    ]
  }

  onPageSetting(): Promise<void> {
    return this.openMenu([...this.getActions(), ...this.getOwnerActions()])
  }

  /** In one of the lists of companies. */
  getRowActions(view: 'all' | 'my' | 'following'): ItemAction[] {
    if (view === 'my') return this.getOwnerActions()
    if (view === 'following') return [{ ...unfollow(), next: this.leave }]
    return [{ text: 'View All Jobs', run: () => this.goToPage(this.item.getUrl() + '/jobs') }]
  }
}
