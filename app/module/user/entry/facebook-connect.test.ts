import { beforeEach, expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { facebook } from '@/global/device/facebook'
import { forgetSession } from '@/global/visit/end-session'
import { storage } from '@/global/device/storage'
import { $viewer } from '@/global/session/viewer'
import { FacebookConnect } from './facebook-connect'
import { importData } from './finish-signup'
import { makeSignupForm } from './signup-form'

/**
 * Mocks a phone with the Facebook plug-in. `asked` has the called methods in their order: first the `settings`, to which the
 * real plug-in never replies, then the `steps` of the sign-in.
 */
const { phone, settings, steps } = vi.hoisted(() => {
  vi.stubEnv('VITE_FACEBOOK_APP_ID', '1')
  const settings = ['setAutoLogAppEventsEnabled', 'setAdvertiserIDCollectionEnabled']
  const steps = ['logout', 'login', 'getProfile']
  const phone = {
    asked: [] as string[],
    profile: {},
    token: { token: 'facebook-token' } as object | null,
    nativePromise: (_name: string, method: string) => {
      phone.asked.push(method)
      if (method.startsWith('set')) return new Promise(() => {})
      return Promise.resolve(method === 'login' ? { accessToken: phone.token } : phone.profile)
    },
    PluginHeaders: [
      { name: 'FacebookLogin', methods: [...settings, ...steps].map(name => ({ name, rtype: 'promise' })) },
    ],
  }
  vi.stubGlobal('Capacitor', phone)
  vi.stubGlobal('CapacitorCustomPlatform', { name: 'android', plugins: {} })
  return { phone, settings, steps }
})

const joana = {
  id: 'f1',
  email: 'joana@example.com',
  first_name: 'Joana',
  last_name: 'Reis',
  name: 'Joana Reis',
  birthday: '03/14/1990',
  gender: 'female',
  picture: { data: { url: 'https://example.com/joana.jpg' } },
}

beforeEach(() => {
  forgetSession()
  phone.asked = []
  phone.profile = joana
})

it.each([
  ['Connect', 1, { logins: 2, accounts: 0, isIn: true }],
  ['New Account', 2, { logins: 1, accounts: 1, isIn: true }],
  ['closing the question', 3, { logins: 1, accounts: 0, isIn: false }],
])('an e-mail that has an account: %s', async (_answer, button, expected) => {
  const site = mockSite()
  const { alert, confirm } = mockDialogs()
  confirm.mockResolvedValue(button)
  expect(facebook.isAvailable()).toBe(true)
  const vm = new FacebookConnect()
  await Promise.all([vm.login(), vm.login()])
  await importData()

  expect(phone.asked).toEqual([...settings, ...steps])
  expect(confirm.mock.lastCall?.[0]).toContain('joana@example.com')
  expect(site.asked('user/login')).toHaveLength(expected.logins)
  expect(site.asked('user/signup_account')).toHaveLength(expected.accounts)
  expect($viewer.isKnown()).toBe(expected.isIn)
  expect(alert).not.toHaveBeenCalled()
})

it('ends without a word if the person changes their mind at Facebook', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  phone.token = null
  await new FacebookConnect().login()
  phone.token = { token: 'facebook-token' }
  expect(site.calls).toEqual([])
  expect(alert).not.toHaveBeenCalled()
})

it('says so where the site answers nothing to the sign-in', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  site.next('user/login', { reply: null })
  await new FacebookConnect().login()
  expect(alert.mock.calls).toEqual([['Can not process login by Facebook']])
})

it('signs up from the profile and asks for the import again until it succeeds', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  site.next('user/userImportData', 'refuse')
  site.next('user/userImportData', 'lose')
  phone.profile = { ...joana, email: 'new@example.com', birthday: '03/14' }
  await new FacebookConnect().login()
  const record = site.asked('user/signup_account')[0]
  expect(record).toMatchObject({
    sEmail: 'new@example.com',
    sFirstName: 'Joana',
    iGender: 0,
    sAccessToken: 'facebook-token',
  })
  expect(record).not.toHaveProperty('sBirthday')

  expect(await importData()).toBe(false)
  expect(await importData()).toBe(false)
  expect(alert).toHaveBeenCalledTimes(2)
  expect([!!storage.get('token'), $viewer.isKnown()]).toEqual([true, false])
  expect(await importData()).toBe(true)
  expect(site.asked('user/userImportData').at(-1)).toMatchObject({ ...record, iUserId: $viewer.get('iUserId') })
})

it('sends the code of the invitation with which the sign-up was opened', async () => {
  const site = mockSite()
  phone.profile = { ...joana, email: 'new@example.com' }
  makeSignupForm({ sCodeInvitePartner: 'a-code' })
  await new FacebookConnect().login()
  await importData()
  expect(site.asked('user/signup_account')).toMatchObject([{ sCodeInvitePartner: 'a-code' }])
})
