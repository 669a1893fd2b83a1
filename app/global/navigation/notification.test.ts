import { Browser } from '@capacitor/browser'
import { Capacitor } from '@capacitor/core'
import { expect, it, onTestFinished, vi } from 'vitest'
import type { Fault } from '../../../site/site'
import { mockSite } from '../../../site/testing'
import { $http2 } from '@/global/request/http2'
import { router } from './router'
import { addPackage } from './routes'
import { startSession } from '@/global/session/session'
import { $notification } from './notification'

// This error comes if no web page is open.
vi.mock('@capacitor/browser', () => ({ Browser: { close: vi.fn(() => Promise.reject(new Error('No window'))) } }))

const component = async () => ({ default: {} })
const screens = ['/goals', '/goal/:iGoalId', '/roadmaps', '/signup'].map(path => ({ name: path, path, component }))
addPackage({ name: 'test', screens })

it.each<[string, string, () => unknown, Fault?]>([
  ['', '/app/goal/7', () => {}],
  [', although the phone was still offline at the tap', '/app/goal/7', () => {}, 'lose'],
  [
    ' unless another was tapped after it',
    '/app/roadmaps',
    () => $notification.gotoDetailPage({ sType: 'goal_category', page: 'roadmap' }),
  ],
  [' unless the member has moved on', '/app/signup', () => router.push('/app/signup')],
])('opens the screen of a push once the site has sent its address%s', async (_, path, meanwhile, fault = 'slow') => {
  const site = mockSite()
  startSession({ token: 'sample-token', iUserId: 1 })
  await router.push('/app/goals')
  site.next('notification/detail', fault)
  const opened = $notification.gotoDetailPage({ sType: 'notification', iId: 900 })
  await meanwhile()
  await opened
  await expect.poll(() => router.currentRoute.value.path).toBe(path)
})

it.each([
  ['ios', true],
  // There, the plug-in might open the page again.
  ['android', false],
])('closes a web page that would cover the screen of a push on %s: %s', async (platform, closes) => {
  mockSite()
  const { mockRestore } = vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform)
  onTestFinished(mockRestore)
  vi.mocked(Browser.close).mockClear()
  startSession({ token: 'sample-token', iUserId: 1 })
  await $notification.gotoDetailPage({ sType: 'goal_category', page: 'roadmap' })
  expect(Browser.close).toHaveBeenCalledTimes(closes ? 1 : 0)
})

it('reads the screen of a push again, even if it was read a moment ago', async () => {
  const site = mockSite()
  startSession({ token: 'sample-token', iUserId: 1 })
  const read = () => $http2.get('message/detail', { iItemId: 61 })
  await read()
  await $notification.gotoDetailPage({ sType: 'goal_category', page: 'roadmap' })
  await read()
  expect(site.asked('message/detail')).toHaveLength(2)
})
