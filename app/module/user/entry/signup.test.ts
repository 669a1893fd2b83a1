import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { useSite } from '../../../../site/testing'
import { endSession, startSession } from '@/global/session/session'
import { storage } from '@/global/device/storage'
import { $viewer } from '@/global/session/viewer'
import { createAccount, makeSignup } from './signup'

it.each([
  ['becomes the session of whoever looked around meanwhile', () => {}, 'Nina Berg'],
  ['leaves alone who signed in meanwhile', () => startSession({ token: 'sample-token', sTitle: 'Joana' }), 'Joana'],
])('a new account %s', async (_what, meanwhile, name) => {
  const site = useSite()
  endSession()
  const scope = effectScope()
  const form = scope.run(() => makeSignup())!
  Object.assign(form.data, { sFirstName: 'Nina', sLastName: 'Berg', sEmail: 'nina@example.com', sPassword: 'secret' })
  const account = createAccount(form)
  scope.stop()
  meanwhile()
  await account
  await vi.waitUntil(() => $viewer.get('sTitle'))
  expect($viewer.get('sTitle')).toBe(name)
  expect(storage.get('token')).toBeTruthy()
  expect(site.asked('user/signup_account')).toHaveLength(1)
  expect(makeSignup().data).toEqual({ sTimeZone: expect.anything() })
})
