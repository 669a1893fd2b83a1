import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { router } from '@/global/navigation/router'
import businessForm from './business-form'

vi.mock('@/global/file/camera', () => ({ toDataUrl: async (path?: string) => path && `data:${path}` }))

async function open(props: object) {
  const site = mockSite()
  const { alert } = mockDialogs()
  vi.spyOn(router, 'push').mockResolvedValue()
  const form = businessForm.make(props)
  await expect.poll(() => form.isReady).toBe(true)
  return { site, alert, form }
}

const entered = { sTitle: 'Soup', sShortDesc: 'Hot' }
const untouched = { ...entered, iPackageId: '2', iCategoryId: 1, bIsSearch: 1, bIsRequireApproval: 0, iSize: 1 }

it.each([
  [
    'personal',
    '2',
    { sEmail: 'a@example.com', sWebAddress: 'example.com', aLocation: { address: 'Porto', lat: 41.1, long: -8.6 } },
    'add',
    { sEmail: 'a@example.com', sWebAddress: 'http://example.com', sLocationAddress: 'Porto', sLat: 41.1, sLong: -8.6 },
  ],
  ['claim', 0, { sProfilePhoto: 'blob:logo#/1.jpg' }, 'add_claim', { sProfilePhoto: 'data:blob:logo#/1.jpg' }],
])('adds a page (%s) with the form for the package %s', async (sPurpose, iPackageId, more, api, sent) => {
  const { site, form } = await open({ sPurpose, iPackageId: '2' })
  expect(site.asked('vtbusinesspages/form_add')).toEqual([{ iPackageId }])
  Object.assign(form.data, entered, more)
  await form.save()
  expect(site.asked(`vtbusinesspages/${api}`)).toEqual([{ ...untouched, ...sent }])
})

it.each([
  [{ sTitle: '', iCategoryId: 0 }, "Business Name is required and can't be empty"],
  [{ iCategoryId: '', sShortDesc: '' }, 'Category is required'],
  [{ sShortDesc: '', iSize: 0 }, "Short Description is required and can't be empty"],
  [{ iSize: 0 }, 'Size is at least 1'],
  [{ iSize: null }, "Email is required and can't be empty"],
])('shows only the first error of %o', async (wrong, fault) => {
  const { site, alert, form } = await open({ sPurpose: 'personal', iPackageId: '1' })
  Object.assign(form.data, entered, wrong)
  await form.save()
  expect(alert.mock.calls).toEqual([[fault]])
  expect(site.asked('vtbusinesspages/add')).toEqual([])
})

const place = { sLocationAddress: 'Rua do Heroísmo 31, Porto', sLat: 41.16, sLong: -8.61 }
const nowhere = { sLocationAddress: undefined, sLat: undefined, sLong: undefined }

it.each([
  ['with the location', {}, place],
  ['without the location that the member has removed', { aLocation: undefined }, nowhere],
])('sends the unchanged values of a page back as they were, %s', async (_how, change, sent) => {
  const { site, form } = await open({ iBusinessId: '72' })
  Object.assign(form.data, { sEmail: '', sWebAddress: 'ftps://example.com', ...change })
  await form.save()
  const [page] = site.asked('vtbusinesspages/edit')
  // `toMatchObject` finds an undefined field only if the object has it.
  expect({ ...nowhere, ...page }).toMatchObject({
    iBusinessId: '72',
    iPackageId: 2,
    sTitle: 'Two Wheels Workshop & Café',
    sEmail: '',
    sWebAddress: 'ftps://example.com',
    ...sent,
  })
})

it('reads the phone number and the location from lists whose first entry was deleted', async () => {
  const site = mockSite()
  const aItem = { aPhone: { 1: '220 000 072' }, aLocations: { 1: { sLocation: 'Porto' } } }
  site.next('vtbusinesspages/form_edit', { reply: { aItem } })
  const form = businessForm.make({ iBusinessId: '72' })
  await expect.poll(() => form.isReady).toBe(true)
  expect(form.data).toMatchObject({ sPhone: '220 000 072', aLocation: { address: 'Porto' } })
})
