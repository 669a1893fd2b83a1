import { openSheet } from '@/global/dialog/overlay'
import type { PageTab } from '@/global/ui/page/foot-tabs.vue'
import { goToPage } from '@/global/navigation/navigation'
import { findUnsavedFormBelow, hasUnsavedForm } from '@/global/visit/find-unsaved-form'

export const tabs: PageTab[] = [
  { label: 'All Jobs', address: '#/app/vtjobposting_jobs' },
  { label: 'All Companies', address: '#/app/vtjobposting_companies' },
  { label: 'My Applied Jobs', address: '#/app/vtjobposting_jobs/applied' },
  { label: 'My Saved Jobs', address: '#/app/vtjobposting_jobs/saved' },
  { label: 'My Companies', address: '#/app/vtjobposting_companies/my' },
  { label: 'My Following Companies', address: '#/app/vtjobposting_companies/following' },
]

/** Opens the form at this address. If the member has begun one elsewhere, such as on a company's page, opens that one. */
const openCreateForm = (address: string) =>
  goToPage(hasUnsavedForm(address) ? address : (findUnsavedFormBelow(address) ?? address))

/** Opens the menu of the "+" button. All members have it, but the site refuses those who aren't allowed to post. */
export const openCreateMenu = () =>
  openSheet([
    { text: 'Create New Job', run: () => openCreateForm('#/app/vtjobposting_jobs/add') },
    { text: 'Create New Company', run: () => openCreateForm('#/app/vtjobposting_companies/add') },
  ])
