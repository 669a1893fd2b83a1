import { readOptions } from '@/global/base/form/form-settings'
import { isSet, readList } from '@/global/base/item/values'
import { openSheet } from '@/global/dialog/overlay'
import { goToPage } from '@/global/navigation/navigation'

export const tabs = [
  { label: 'All Jobs', address: '#/app/vtjobposting_jobs' },
  { label: 'All Companies', address: '#/app/vtjobposting_companies' },
  { label: 'My Applied Jobs', address: '#/app/vtjobposting_jobs/applied' },
  { label: 'My Saved Jobs', address: '#/app/vtjobposting_jobs/saved' },
  { label: 'My Companies', address: '#/app/vtjobposting_companies/my' },
  { label: 'My Following Companies', address: '#/app/vtjobposting_companies/following' },
]

/** The site says with each form who may post what. */
export const onAdd = () =>
  openSheet([
    { text: 'Create New Job', run: () => goToPage('#/app/vtjobposting_jobs/add') },
    { text: 'Create New Company', run: () => goToPage('#/app/vtjobposting_companies/add') },
  ])

/** The last of those that the site marks, else the first. */
export function getDefaultCurrency(options: unknown): unknown {
  const marked = readList(options).filter(({ is_default }) => isSet(is_default))
  return (readOptions(marked).at(-1) ?? readOptions(options)[0])?.value ?? ''
}
