import { expect, it, vi } from 'vitest'
import { mockSite } from '../../../site/testing'
import { definePackage, type Screen } from '@/global/screens'
import { device } from '@/global/device/state'
import { $history, goTo, resetHome, router } from '@/global/navigation/router'
import { addPackage, getStartPath, resolveOpenedAddress, setHome } from '@/global/navigation/routes'
import { endSession, forgetSession } from '@/global/visit/end-session'
import { resumeStoredSession, startSession } from './session'
import { $site } from '@/settings/site'
import { keepCountersUpdated } from './counters'
import { getPerm, mayOpenScreen, updatePerms } from './permissions'
import { $viewer } from './viewer'

const screen = (path: string, more?: Partial<Screen>): Screen => ({
  path,
  component: async () => ({ default: {} }),
  ...more,
})

addPackage(
  definePackage({
    name: 'test',
    screens: [
      screen('/goals', { history: { isRoot: true } }),
      screen('/goal/:iGoalId'),
      screen('/core/private-page', { history: false }),
      screen('/videos', { permission: 'video.view' }),
      screen('/forums', { permission: 'forum.view' }),
      screen('/secrets', { permission: 'secret.view' }),
      screen('/signup/:sHashTrack?', { signedOut: true }),
    ],
  }),
)

it('waits for the permissions before it opens or refuses a screen', async () => {
  const site = mockSite()
  for (let i = 0; i < 3; i++) site.next('core/allows', 'lose')
  site.next('core/allows', { reply: { 'video.view': 1 } })
  localStorage.setItem('token', 'sample-token')
  resumeStoredSession()
  expect(getPerm('video.view')).toBe(false)
  // Until the site has sent permissions, every screen opens.
  await router.push('/app/forums')
  expect(router.currentRoute.value.path).toBe('/app/forums')
  await router.push('/app/videos')
  expect(router.currentRoute.value.path).toBe('/app/videos')
  await router.push('/app/forums')
  expect(router.currentRoute.value.path).toBe('/app/core/private-page')

  // A permission that the site no longer sends is withdrawn.
  site.next('core/allows', { reply: { 'forum.view': '0', 'poll.view': 0 } })
  await updatePerms()
  expect(['forum.view', 'video.view', 'poll.view', undefined].map(getPerm)).toEqual([true, false, false, false])
  forgetSession()
})

it('goes back to the usual home screen if the app was started at a refused one', async () => {
  mockSite().next('core/allows', { reply: {} })
  startSession({ token: 'sample-token', iUserId: 1 })
  $site.home = 'app/videos'
  await router.push('/app/videos')
  expect(router.currentRoute.value.path).toBe('/app/core/private-page')
  $history.back()
  await expect.poll(() => router.currentRoute.value.path).toBe('/app/goals')
  forgetSession()
})

it('stays on the screen that was opened while a refused one was waiting for its permission', async () => {
  const site = mockSite()
  localStorage.setItem('token', 'sample-token')
  localStorage.setItem('_allowData', '{}')
  site.next('core/allows', 'lose')
  site.next('core/allows', 'slow')
  resumeStoredSession()
  goTo('/app/secrets')
  await expect.poll(() => site.asked('core/allows')).toHaveLength(2)
  goTo('/app/goal/7')
  const opened = new Set<string>()
  const stop = router.afterEach(({ path }, _from, failure) => void (failure ?? opened.add(path)))
  await expect.poll(() => getPerm('video.view')).toBe(true)
  await new Promise(done => setTimeout(done))
  expect([...opened]).toEqual(['/app/goal/7'])
  stop()
  forgetSession()
})

it('does not hold a screen up for permissions that the site is slow to tell', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  const open = async (stored: string) => {
    localStorage.setItem('token', 'sample-token')
    localStorage.setItem('_allowData', stored)
    resumeStoredSession()
    const answers: Record<string, boolean> = {}
    for (const action of ['video.view', 'forum.view']) void mayOpenScreen(action).then(is => (answers[action] = is))
    await vi.advanceTimersByTimeAsync(0)
    const atOnce = { ...answers }
    await vi.advanceTimersByTimeAsync(2000)
    forgetSession()
    return [atOnce, answers]
  }
  expect(await open('{"video.view":1}')).toEqual([{ 'video.view': true }, { 'video.view': true, 'forum.view': false }])
  expect(await open('')).toEqual([{}, { 'video.view': true, 'forum.view': true }])
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('asks the site for nothing while the phone shows another app, and for what is new on the return', async () => {
  vi.useFakeTimers()
  const site = mockSite()
  keepCountersUpdated()
  startSession({ token: 'sample-token', iUserId: 1 })
  await vi.advanceTimersByTimeAsync(60_000)
  const asked = () => ['notification/update', 'core/allows'].map(api => site.asked(api).length)
  expect(asked()).toEqual([3, 1])
  device.isInBackground = true
  await vi.advanceTimersByTimeAsync(3600_000)
  expect(asked()).toEqual([3, 1])
  device.isInBackground = false
  await vi.advanceTimersByTimeAsync(0)
  expect(asked()).toEqual([4, 1])
  forgetSession()
  vi.useRealTimers()
})

it.each([
  ['#/', '/app/signup', '/app/goals', 'app/goals'],
  ['#/app/goal/7?tab=tasks', '/app/signup', '/app/goal/7?tab=tasks', 'app/goal/7'],
  ['#app/signup/code-1', '/app/signup/code-1', '/app/signup/code-1', 'app/goals'],
  ['#/app/core/private-page', '/app/signup', '/app/core/private-page', 'app/goals'],
  ['#/app/nowhere', '/app/signup', '/app/goals', 'app/goals'],
])('a start at "%s" leads to %s, with a member to %s, and home is %s', async (address, signedOut, signedIn, home) => {
  mockSite()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const opened = await resolveOpenedAddress(address)
  setHome(opened)
  expect(getStartPath(opened)).toBe(signedOut)
  startSession({ token: 'sample-token' })
  if (signedIn !== signedOut) expect(getStartPath(opened)).toBe('/app/signin')
  $viewer.update({ iUserId: 1 })
  expect(getStartPath(opened)).toBe(signedIn)
  expect($site.home).toBe(home)
  forgetSession()
  resetHome()
  vi.restoreAllMocks()
})

it('leaves nothing of a member behind', async () => {
  const site = mockSite()
  startSession({ token: 'sample-token', iUserId: 1, sTitle: 'Joana Reis' })
  expect($history.getRoot().path).toBe('/app/goals')
  await router.push('/app/videos')
  await router.push('/app/goal/7')
  expect(site.calls[0]).toMatchObject({ api: 'core/allows', token: 'sample-token' })

  endSession('#/app/signup')
  expect(location.hash).toBe('#/app/signup')
  // Until the site has ended the session, too.
  expect({ ...localStorage }).toEqual({ endedSessions: '["sample-token"]' })
})
