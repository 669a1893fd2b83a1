import { BaseController } from '@/global/base/base-controller'
import { findUnsavedFormBelow } from '@/global/visit/restore-entered'
import { isSet, readList } from '@/global/request/values'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { $http2 } from '@/global/request/http2'
import { Refusal } from '@/global/request/reply'
import { formScreen } from '@/global/ui/form/form-screen'
import PackageList from './package-list.vue'

const api = 'vtbusinesspages/form_add_step1'

/** Throws if there is no package to choose. Members who can add pages for others to claim don't need one. */
async function loadPackages() {
  const reply = (await $http2.post(api, undefined, { kind: 'load' })) ?? {}
  if (!isSet(reply.bIsCreator) && !readList(reply.aPackages).length) throw new Refusal(t('There are no packages'))
  return reply
}

const toFormAddress = (purpose: string, iPackageId: unknown) => toAddress('vtbusinesspages', 'add', purpose, iPackageId)

/**
 * The first step of adding a business page: the member chooses for whom it is, and its package. The second step is
 * `business-form.ts`. If the member has left unsaved texts there, this screen leads back to them at once, unless their
 * package is no longer offered.
 */
export default formScreen(() => {
  const screen = new BaseController()
  return {
    title: 'New Business',
    button: 'Next',
    load: { api, request: loadPackages },
    fill: ({ aPackages }) => {
      const packages = readList(aPackages)
      const unsavedForm = findUnsavedFormBelow('#/app/vtbusinesspages/add')
      const isClaimForm = unsavedForm?.includes('/claim/')
      const isOffered = packages.some(({ iPackageId }) => unsavedForm === toFormAddress('personal', iPackageId))
      if (!packages.length) screen.goToPage(toFormAddress('claim', 0))
      else if (unsavedForm && (isClaimForm || isOffered)) screen.goToPage(unsavedForm)
      return { sPurpose: 'personal', iPackageId: packages[0]?.iPackageId }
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
        inputProps: { packages: readList(aPackages), disabled: sPurpose === 'claim' },
        show: readList(aPackages).length,
      },
    ],
    api,
    // This step sends nothing to the site, but only leads to the second one.
    sendOptions: { request: async () => ({}) },
    next: (_reply, { data }) => toFormAddress(data.sPurpose, data.iPackageId),
  }
})
