import { Browser } from '@capacitor/browser'
import { Capacitor } from '@capacitor/core'
import { beforeAll, expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import type { BaseController } from '@/global/base/base-controller'
import { arrangeSheetRows } from '@/global/dialog/overlay'
import { router } from '@/global/navigation/router'
import { $viewer } from '@/global/session/viewer'
import { Application } from './application/application'
import { ApplicationActions } from './application/application-actions'
import { Company } from './company/company'
import { CompanyActions } from './company/company-actions'
import { Job } from './job'
import { JobActions } from './job-actions'

vi.mock('@capacitor/browser', () => ({ Browser: { open: vi.fn(async () => {}) } }))
const browse = vi.mocked(Browser.open)
vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)

beforeAll(() => $viewer.set({ iUserId: 1 }))

/** Returns the rows of the sheet that `open` opens. */
async function read(vm: BaseController, open: () => Promise<void>) {
  const sheet = vi.spyOn(vm, 'openSheet').mockResolvedValue()
  await open()
  return arrangeSheetRows(sheet.mock.calls.at(-1)![0])
}

const ownCompany = { iUserId: 1, bCanViewApplications: 1, bCanManagePostedJobs: '1', bCanEdit: true, bCanClose: '0' }
const ownJob = { iUserId: 1, bCanViewApplication: 1, bCanEdit: 1, bCanEnd: 1, bCanDelete: 1 }

it.each<[string, () => BaseController & { onPageSetting: () => Promise<void> }, string]>([
  [
    'a company that the member can follow',
    () => new CompanyActions(Company.from({ iUserId: 2, aContact: { email: 'a@example.com' } }), () => {}),
    'Share, Report, Follow, Contact',
  ],
  [
    'a company that the member follows',
    () => new CompanyActions(Company.from({ bIsFollowing: 1, bCanShare: 0, aContact: null }), () => {}),
    'Report, Unfollow',
  ],
  [
    'the company of the member',
    () => new CompanyActions(Company.from({ ...ownCompany, bIsFollowing: 1, bCanDelete: 1 }), () => {}),
    'Share, View Applications, Manage Posted Jobs, Edit Company Info, Delete Company',
  ],
  ['a job', () => new JobActions(Job.from({ bCanSave: 1 })), 'Save, Share, Report'],
  [
    'a job of the member',
    () => new JobActions(Job.from(ownJob)),
    'Share, View Applications, Edit Job, End Job, Delete Job',
  ],
  [
    'an application that can be rejected',
    () => new ApplicationActions(Application.from({ iUserId: 1, user: { id: 2 }, bCanReject: 1 }), () => {}),
    'Add Note, Reject, Message, Delete',
  ],
  [
    'an application of somebody who has left the site',
    () => new ApplicationActions(Application.from({ iUserId: 1, user: { id: 0 } }), () => {}),
    'Add Note, Delete',
  ],
])('offers the right actions for %s', async (_what, make, shown) => {
  const vm = make()
  const rows = await read(vm, vm.onPageSetting)
  expect(rows.map(({ text }) => text).join(', ')).toBe(shown)
})

it.each([
  [
    'the video on the site if there is also another one',
    { iVideoId: '7', sVideoUrl: 'https://example.com/me' },
    '/app/video/7',
  ],
  ['a video on another site', { iVideoId: 0, sVideoUrl: 'https://example.com/me' }, 'https://example.com/me'],
  ['nothing for an address that runs a script', { sVideoUrl: 'javascript:alert(1)' }, 'Video resume not found'],
  ['nothing without a video', {}, 'Video resume not found'],
])('opens %s', async (_what, fields, opened) => {
  const { alert } = mockDialogs()
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  browse.mockClear()
  const vm = new ApplicationActions(Application.from({ bCanViewVideoResume: 1, ...fields }), () => {})
  const rows = await read(vm, vm.onItemSetting)
  await rows.find(({ text }) => text === 'View Video Resume')!.run()
  const screens = push.mock.calls.flat()
  const websites = browse.mock.calls.map(([{ url }]) => url)
  const messages = alert.mock.calls.flat()
  expect([...screens, ...websites, ...messages]).toEqual([opened])
  push.mockRestore()
})

it('hides a note as soon as the member deletes it, also after a reload, and shows it again if the site refuses', async () => {
  const site = mockSite()
  mockDialogs()
  const reply = () => ({ aNote: [{ iNoteId: '7' }, { iNoteId: 8 }] })
  const vm = new ApplicationActions(Application.from(reply()))
  const [first] = vm.item.getNotes()
  site.next('vtjobposting/delete_note', 'refuse')
  const refused = vm.deleteNote(first!)
  vm.item.replaceFields(reply())
  expect(vm.item.getNotes().map(({ bIsDeleted }) => !!bIsDeleted)).toEqual([true, false])
  await refused
  expect(first!.bIsDeleted).toBe(false)
  await vm.deleteNote(first!)
  expect(vm.item.getNotes()).toEqual([{ iNoteId: 8 }])
})
