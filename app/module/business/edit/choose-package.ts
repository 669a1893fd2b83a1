import { BaseController } from '@/global/base/base-controller'
import { findUnsavedFormBelow } from '@/global/visit/find-unsaved-form'
import { isSet, readList } from '@/global/request/values'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { $http2 } from '@/global/request/http2'
import { Refusal, type Reply } from '@/global/request/reply'
import { formScreen } from '@/global/ui/form/form-screen'
import PackageList from './package-list.vue'

const api = 'vtbusinesspages/form_add_step1'

/** Throws if there is no package to choose, unless the member can add pages for others to claim (`bIsCreator`). */
async function loadBusinessPackages(): Promise<Reply> {
  const reply = (await $http2.post(api, undefined, { kind: 'load' })) ?? {}
  if (!isSet(reply.bIsCreator) && !readList(reply.aPackages).length) throw new Refusal(t('There are no packages'))
  return reply
}

const toFormAddress = (purpose: string, iPackageId: unknown) => toAddress('vtbusinesspages', 'add', purpose, iPackageId)

/**
 * Returns the address of the second step if the member needn't choose anything here: they can only add pages for others
 * to claim, or they have left unsaved texts in the second step, and their package is still offered.
 */
function findSkipAddress(packages: Record<string, any>[]): string | undefined {
  if (!packages.length) return toFormAddress('claim', 0)
  const unsavedForm = findUnsavedFormBelow('#/app/vtbusinesspages/add')
  const isForClaim = unsavedForm?.includes('/claim/')
  const isPackageOffered = packages.some(({ iPackageId }) => unsavedForm === toFormAddress('personal', iPackageId))
  return isForClaim || isPackageOffered ? unsavedForm : undefined
}

/** The first step of adding a business page: for whom it is, and its package. The second step is `business-form.ts`. */
export default formScreen(() => {
  // For its `goToPage`, which does nothing once the member has left.
  const screen = new BaseController()
  return {
    title: 'New Business',
    button: 'Next',
    load: { api, request: loadBusinessPackages },
    fill({ aPackages }) {
      const nextStep = findSkipAddress(readList(aPackages))
      if (nextStep) screen.goToPage(nextStep)
    },
    fields: ({ sPurpose }, { bIsCreator, aPackages }) => [
      {
        name: 'sPurpose',
        label: 'Reason for creating business',
        kind: 'list',
        options: [
          ['personal', 'For my personal purpose.'],
          ['claim', 'For claiming.'],
        ],
        show: bIsCreator,
      },
      {
        name: 'iPackageId',
        label: 'Select package',
        kind: PackageList,
        initial: readList(aPackages)[0]?.iPackageId,
        inputProps: { packages: readList(aPackages), disabled: sPurpose === 'claim' },
        show: readList(aPackages).length,
      },
    ],
    // This step sends nothing to the site, but only leads to the second one.
    sendOptions: { request: async () => ({}) },
    next: (_reply, { data }) => toFormAddress(data.sPurpose, data.iPackageId),
  }
})
