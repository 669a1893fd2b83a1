import { expect, it, onTestFinished } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { changeFailed } from '@/global/request/changes'
import { updatePerms } from '@/global/session/permissions'
import { startSession } from '@/global/session/session'
import { forgetSession } from '@/global/visit/end-session'
import './sign-in-again'

it.each([
  ['has ended the session', true, 1],
  ['never tells anybody their rights', false, 0],
])('asks only once whether to sign in again, and only if the site %s', async (_what, tells, questions) => {
  const site = mockSite()
  const { ask } = mockDialogs()
  ask.mockResolvedValue(false)
  if (!tells) site.always = 'refuse'
  startSession({ token: 'sample-token', iUserId: 1 })
  onTestFinished(forgetSession)
  await updatePerms()
  site.always = 'refuse'

  const { length } = site.asked('core/allows')
  for (let i = 0; i < 2; i++) changeFailed.emit({})
  await expect.poll(() => site.asked('core/allows').length).toBe(length + 1)
  await new Promise(done => setTimeout(done, 20))
  expect(ask).toHaveBeenCalledTimes(questions)
})
