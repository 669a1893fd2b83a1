import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Job } from './job'

/** The actions in a job's menu, in lists and on the job's own page. */
export class JobActions extends ItemController<Job> {
  /** The menu of the job's own page (`isPage`) also has the actions for the company's managers. */
  override getActions(isPage?: boolean): ItemAction[] {
    const { item } = this
    return [
      {
        text: 'Save',
        api: 'vtjobposting/save_job',
        toast: reply => reply.message || t('Job successfully saved'),
        show: item.canSave(),
      },
      { text: 'Share', run: this.onItemShare, show: item.canShare() },
      { text: 'Report', run: this.onItemReport, show: !item.isOwner() },
      ...(isPage ? this.getManagerActions() : []),
    ]
  }

  /** The actions for the company's managers. In the managers' own list of jobs, they have shorter texts. */
  getManagerActions({ hasShortTexts = false } = {}): ItemAction[] {
    const { item } = this
    return [
      {
        text: 'View Applications',
        address: toAddress('vtjobposting_applications', item.getCompanyId(), item.getId()),
        show: item.bCanViewApplication,
      },
      {
        text: hasShortTexts ? 'Edit' : 'Edit Job',
        address: toAddress('vtjobposting_job', item.getId(), 'edit'),
        show: item.canEdit(),
      },
      {
        text: hasShortTexts ? 'End' : 'End Job',
        api: 'vtjobposting/end_job',
        ask: 'Are you sure you want to end this Job? It will force the job to be closed before its expiration date.',
        toast: false,
        show: item.bCanEnd,
      },
      this.deletion({
        text: 'Delete Job',
        api: 'vtjobposting/delete_job',
        ask: 'Are you sure you want to delete this Job? All of the information about this job will be erased.',
        show: item.canDelete(),
      }),
    ]
  }
}
