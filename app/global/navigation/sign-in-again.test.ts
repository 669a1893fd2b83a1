import { expect, it, onTestFinished } from 'vitest'
import type { Fault } from '../../../site/site'
import { mockDialogs, mockSite } from '../../../site/testing'
import { changeFailed, reloadRefused } from '@/global/request/changes'
import { updatePerms } from '@/global/session/permissions'
import { startSession } from '@/global/session/session'
import { forgetSession } from '@/global/visit/end-session'
import './sign-in-again'

it.each<[string, boolean, Fault, number]>([
  ['the site has ended the session', true, 'refuse', 1],
  ['the site never tells anybody their rights', false, 'refuse', 0],
  ['a firewall refuses everything', true, { status: 403, text: '<h1>Forbidden</h1>' }, 0],
])('asks only once whether to sign in again, and only if needed: %s', async (_what, tells, fault, questions) => {
  const site = mockSite()
  const { ask } = mockDialogs()
  ask.mockResolvedValue(false)
  if (!tells) site.always = fault
  startSession({ token: 'sample-token', iUserId: 1 })
  onTestFinished(forgetSession)
  await updatePerms()
  site.always = fault

  const { length } = site.asked('core/allows')
  changeFailed.emit({})
  reloadRefused.emit()
  await expect.poll(() => site.asked('core/allows').length).toBe(length + 1)
  await new Promise(done => setTimeout(done, 20))
  expect(ask).toHaveBeenCalledTimes(questions)
})
