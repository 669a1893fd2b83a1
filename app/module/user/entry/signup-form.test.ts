import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { startSession } from '@/global/session/session'
import { forgetSession } from '@/global/visit/end-session'
import { storage } from '@/global/device/storage'
import { $viewer } from '@/global/session/viewer'
import { makeSigninForm } from './signin-form'
import { makeSignupForm } from './signup-form'

it.each([
  ['becomes the session of whoever looked around meanwhile', () => {}, 'Nina Berg', 1],
  [
    'is not made once somebody has signed in',
    () => startSession({ token: 'sample-token', sTitle: 'Joana' }),
    'Joana',
    0,
  ],
])('a new account %s', async (_what, meanwhile, name, times) => {
  const site = mockSite()
  forgetSession()
  const scope = effectScope()
  const form = scope.run(() => makeSignupForm())!
  Object.assign(form.data, { sFirstName: 'Nina', sLastName: 'Berg', sEmail: 'nina@example.com', sPassword: 'secret' })
  const account = form.save()
  scope.stop()
  meanwhile()
  await account
  await expect.poll(() => $viewer.get('sTitle')).toBeTruthy()
  expect($viewer.get('sTitle')).toBe(name)
  expect(storage.get('token')).toBeTruthy()
  expect(site.asked('user/signup_account')).toHaveLength(times)
  expect(makeSignupForm().data).toEqual({})
})

it('says that one can sign in when the site has made the account but its answer was lost', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  forgetSession()
  const form = makeSignupForm()
  Object.assign(form.data, { sFirstName: 'Nina', sLastName: 'Berg', sEmail: 'nina@example.com', sPassword: 'secret' })
  site.next('user/signup_check_email', 'lose')
  await form.save()
  // Any reply but a refusal means that the address is free.
  site.next('user/signup_check_email', { reply: true })
  site.next('user/signup_account', { change: () => null })
  await form.save()
  await form.save()
  expect(alert.mock.calls.flat()).toEqual([
    'This could not be sent. Please try again.',
    'No answer has come. This may have arrived already.',
    'Your account has been created. You can sign in now.',
  ])
  form.data.sEmail = 'joana@example.com'
  await form.save()
  expect(alert).toHaveBeenLastCalledWith('This e-mail has an account already.')
})

it.each([[{}], [[]], [null], [{ token: '' }]])('signs nobody in when the answer is %j', async reply => {
  const site = mockSite()
  const { alert } = mockDialogs()
  forgetSession()
  const form = makeSigninForm()
  Object.assign(form.data, { sEmail: 'joana@example.com', sPassword: 'aimwell' })
  site.next('user/login', { reply })
  await form.save()
  expect(alert).toHaveBeenCalledWith('Can not load data from server')
  expect([storage.get('token'), $viewer.isKnown()]).toEqual([null, false])
  await form.save()
  expect($viewer.isKnown()).toBe(true)
})
