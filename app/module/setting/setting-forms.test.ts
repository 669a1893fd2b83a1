import { effectScope, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import type { Form } from '@/global/base/form/form'
import { $history } from '@/global/navigation/router'
import { startSession } from '@/global/session/session'
import { forgetSession } from '@/global/visit/end-session'
import { $viewer } from '@/global/session/viewer'
import { getLocaleName } from './account/locales'
import email from './account/email-form'
import locale from './account/locale-form'
import password from './account/password-form'
import timezone from './account/timezone-form'
import notification from './notification-form'
import activity from './privacy/activity-form'
import profile from './privacy/profile-form'
import search from './privacy/search-form'

const passwords = { sOldPassword: 'aimwell', sNewPassword: ' secret', sNewPasswordAgain: ' secret' }

it.each<[api: string, make: (props?: object) => Form<any>, typed: object, body: object]>([
  ['setting/general_email', email.make, { sEmail: 'j@example.org' }, { sEmail: 'j@example.org' }],
  ['setting/general_timezone', timezone.make, { sTimezone: 'Iran' }, { sTimezone: 'Iran' }],
  ['setting/general_locale', locale.make, { sLocale: 'fr_CA' }, { sLocale: 'fr_CA', locale: 'en' }],
  ['user/change_password', password.make, passwords, passwords],
  // The choice is sent even if it wasn't changed here, because it may have been changed on another device. Otherwise members
  // might believe that their profile is more private than it is.
  ['setting/privacy_view', () => profile.make({ kind: 'view' }), {}, { sPrivacy: 'everyone' }],
  ['setting/privacy_comment', () => profile.make({ kind: 'comment' }), { sComment: 'owner' }, { sComment: 'owner' }],
  ['setting/privacy_activity', activity.make, {}, { checkedValues: ['friends', 'goal_new', 'comment'] }],
  ['setting/privacy_browse', search.make, { search: 1 }, { search: 1 }],
  ['setting/notification', notification.make, {}, { checkedValues: ['friend_request', 'message_new', 'goal_team'] }],
])('%s gets what it knows', async (api, make, typed, body) => {
  const site = mockSite()
  mockDialogs()
  startSession({ ...site.members[0], token: 'sample-token' })
  const form = make()
  await expect.poll(() => form.isReady).toBe(true)
  Object.assign(form.data, typed)
  await form.save()
  expect(site.calls.filter(({ method }) => method === 'POST')).toMatchObject([{ api, data: body }])
  expect(site.asked(api).at(-1)).toEqual(body)
  forgetSession()
})

it.each([{}, { form: false }, { form: { publishTypes_options: [] } }])(
  'turns nothing off where the site has sent %j in place of the choices',
  async reply => {
    const site = mockSite()
    vi.spyOn(console, 'error').mockImplementation(() => {})
    site.next('setting/privacy_activity', { reply })
    const form = activity.make()
    await expect.poll(() => form.hasLoadFailed).toBe(true)
    await form.save()
    expect(site.asked('setting/privacy_activity')).toHaveLength(1)
    vi.restoreAllMocks()
  },
)

it.each([
  ['setting/general_timezone', timezone.make],
  ['setting/general_locale', locale.make],
  ['setting/privacy_view', () => profile.make({ kind: 'view' })],
])('%s gets nothing as long as nothing is chosen', async (_api, make) => {
  const site = mockSite()
  startSession({ iUserId: 1, token: 'sample-token' })
  const form: Form<any> = make()
  await expect.poll(() => form.isReady).toBe(true)
  expect(form.canSave).toBe(false)
  await form.save()
  expect(site.calls.filter(({ method }) => method === 'POST')).toEqual([])
  forgetSession()
})

it('calls no profile private while nobody knows who can see it', async () => {
  const site = mockSite()
  mockDialogs()
  startSession({ ...site.members[0], token: 'sample-token' })
  const form = profile.make({ kind: 'view' })
  await expect.poll(() => form.isReady).toBe(true)
  site.next('setting/privacy_view', 'lose')
  await form.save()
  expect(profile.make({ kind: 'view' }).data).toEqual({ sPrivacy: undefined })
  forgetSession()
})

it.each([
  ['en_GB', 'British English'],
  ['ca', 'Catalan'],
  ['tlh', 'tlh'],
])('the locale "%s" is called %s', (key, name) => {
  expect(getLocaleName(key)).toBe(name)
})

it.each([
  ['got lost', 'lose', false],
  ['got lost, from a form that is opened again', 'lose', true],
  ['is on its way from a form that has closed', 'slow', true],
] as const)('takes back a choice that %s', async (_what, fault, isOpenedAgain) => {
  const site = mockSite()
  mockDialogs()
  vi.spyOn($history, 'back').mockReset()
  startSession({ ...site.members[0], token: 'sample-token' })
  const scope = effectScope()
  const form = scope.run(search.make)!
  await nextTick()
  form.data.search = 1
  site.next('setting/privacy_browse', fault)
  const saved = form.save()
  if (fault === 'lose') await saved
  if (isOpenedAgain) scope.stop()
  const next = isOpenedAgain ? search.make() : form
  await nextTick()
  expect(next.data.search).toBe(1)
  next.data.search = 0
  await next.save()
  expect(site.asked('setting/privacy_browse')).toEqual([{ search: 1 }, { search: 0 }])
  expect($viewer.get('setting').search).toBe(0)
  forgetSession()
})

it('shows who can see the profile as it was chosen last, also after a late answer to another setting', async () => {
  const site = mockSite()
  mockDialogs()
  startSession({ ...site.members[0], token: 'sample-token' })
  const view = profile.make({ kind: 'view' })
  await expect.poll(() => view.isReady).toBe(true)
  const other = locale.make()
  other.data.sLocale = 'fr_CA'
  let answer = () => {}
  site.next('setting/general_locale', { change: reply => new Promise(done => (answer = () => done(reply))) })
  const saved = other.save()
  await expect.poll(() => site.members[0]!.setting.sLocale).toBe('fr_CA')
  Object.assign(view.data, { sPrivacy: 'owner' })
  await view.save()
  answer()
  await saved
  expect($viewer.get('setting')).toMatchObject({ sLocale: 'fr_CA', auth_view: 'owner', sauth_view: 'Only Me' })
  forgetSession()
})
