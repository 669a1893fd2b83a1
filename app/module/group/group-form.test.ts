import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { router } from '@/global/navigation/router'
import addPhotos from './add-photos'
import groupForm from './group-form'

const untouched = {
  sTitle: ' ',
  sDescription: '',
  iCategoryId: 0,
  auth_view: 'everyone',
  auth_comment: 'registered',
  iSearch: 1,
}
const noChoices = { categoryOptions: [], viewOptions: false }

async function open(props: object, prepare?: (site: ReturnType<typeof mockSite>) => void) {
  const site = mockSite()
  prepare?.(site)
  mockDialogs()
  vi.spyOn(router, 'push').mockReset().mockResolvedValue()
  const form = groupForm.make(props)
  await expect.poll(() => form.isReady).toBe(true)
  return { site, form }
}

it.each([
  ['as the form fills it in', {}, undefined, untouched],
  ['with the category taken back', { iCategoryId: null }, undefined, { ...untouched, iCategoryId: null }],
  ['where there is nothing to choose', {}, noChoices, untouched],
  [
    'with the first privacy that there is',
    {},
    { viewOptions: [{ id: 'member', title: 'Members' }], commentOptions: [] },
    { ...untouched, auth_view: 'member' },
  ],
])('sends a new group %s', async (_how, entered, reply, sent) => {
  const { site, form } = await open({}, site => reply && site.next('group/formadd', { reply }))
  Object.assign(form.data, { sTitle: ' ' }, entered)
  await form.save()
  expect(site.asked('group/create')).toEqual([sent])
})

it('fills in the form as the group was written, and sends 0 for no category if there is a picture, too', async () => {
  const { site, form } = await open({ iGroupId: '42' })
  const group = {
    iGroupId: '42',
    sTitle: 'Night owls & late risers',
    auth_view: 'everyone',
    auth_comment: 'registered',
  }
  expect(form.data).toEqual({
    ...group,
    iCategoryId: 2,
    sDescription: 'For everybody whose best hour comes after ten.',
  })
  Object.assign(form.data, { iCategoryId: null, photoPath: '/owl.jpg' })
  await form.save()
  expect(site.asked('group/edit')).toMatchObject([{ ...group, iCategoryId: '0' }])
})

it.each([
  ['a new group', {}, /^\/app\/group\/\d+$/],
  ['the groups of the member if the site has not named it', { change: () => true }, /^\/app\/groups\/my$/],
])('leads to %s', async (_what, fault, address) => {
  const { site, form } = await open({})
  if ('change' in fault) site.next('group/create', fault)
  form.data.sTitle = 'Owls'
  await form.save()
  expect(router.push).toHaveBeenCalledWith(expect.stringMatching(address))
})

it('sends a formatted description back unchanged', async () => {
  const sDescription = '<p>For <b>late</b> risers &amp; owls</p>'
  const change = (group: object) => ({ ...group, sDescription })
  const { site, form } = await open({ iGroupId: '42' }, site =>
    site.next('group/detail', { change: change as never }, 2),
  )
  expect(form.shownFields.find(({ name }) => name === 'sDescription')?.kind).toBe('markup')
  await form.save()
  expect(site.asked('group/edit')).toMatchObject([{ sDescription }])
})

it('uploads photos with the id of the group under two names, and only once if a response got lost', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const form = addPhotos.make({ iGroupId: '42' })
  form.data.photos.add('/owl.jpg')
  site.next('photo/upload', { change: () => new Response('', { status: 504 }) })
  site.next('photo/fetch_photo', 'lose')
  site.next('photo/postfeed', 'lose')
  for (let i = 0; i < 3; i++) await form.save()
  const group = { iGroupId: '42', iParentId: '42', sParentType: 'group' }
  expect(site.asked('photo/upload')).toMatchObject([group])
  expect(site.asked('photo/postfeed')).toEqual([{ ...group, sPhotoIds: expect.stringMatching(/^\d+$/) }])
  expect(alert).toHaveBeenLastCalledWith('Your photos have arrived, but may be missing in the feed.')
})
