import { expect, it, onTestFinished, vi } from 'vitest'
import { mockSite } from '../../../site/testing'
import { registerPushes, unregisterPushes } from '@/global/device/push'
import { $session, startSession } from '@/global/session/session'
import { endStoredSession } from './end-session'
import { endOnSite } from './ended-sessions'

vi.mock('@/global/device/push', () => ({ registerPushes: vi.fn(), unregisterPushes: vi.fn() }))

it.each([
  ['the pushes of the last member', false, unregisterPushes],
  ['no pushes of a member who has signed in meanwhile', true, registerPushes],
])('ends a session on the site as soon as that answers, and %s', async (_what, isNextOpen, updatePushes) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const site = mockSite()
  startSession({ token: 'sample-token', iUserId: 1 })
  endStoredSession()
  expect($session.isOpen()).toBe(false)
  for (const fault of ['lose', { status: 200, text: 'Sign in to Wi-Fi' }] as const) site.next('user/logout', fault)
  endOnSite()
  await vi.advanceTimersByTimeAsync(0)
  if (isNextOpen) startSession({ token: site.signIn(site.members[1]!), iUserId: 2 })
  vi.mocked(updatePushes).mockClear()
  await vi.advanceTimersByTimeAsync(600_000)
  const signOuts = site.calls.filter(({ api }) => api === 'user/logout')
  expect(signOuts.map(({ token }) => token)).toEqual(Array(3).fill('sample-token'))
  expect(localStorage.getItem('endedSessions')).toBeNull()
  expect(updatePushes).toHaveBeenCalledOnce()
  expect($session.isOpen()).toBe(isNextOpen)
  endStoredSession()
})
