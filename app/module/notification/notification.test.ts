import { expect, it } from 'vitest'
import type { Fault } from '../../../site/site'
import { mockDialogs, mockSite } from '../../../site/testing'
import { ListController } from '@/global/base/list/list-controller'
import { router } from '@/global/navigation/router'
import { addPackage } from '@/global/navigation/routes'
import goal from '../goal/main'
import { Notification } from './notification'
import { NotificationActions } from './notification-actions'

addPackage(goal)

it('keeps a notification for which the app has no screen, and says so, unless another screen is open by then', async () => {
  mockSite()
  const { toast } = mockDialogs()
  const list = new ListController({ apiService: 'notification/fetch', itemModel: Notification })
  await list.loadMore()
  const [item] = list.items
  const vm = new NotificationActions(item!.merge({ sType: 'lottery', sItemType: 'lottery' }), list)
  await vm.makeRead()
  expect(toast.mock.calls).toEqual([['This can not be opened in the app.']])
  const late = vm.makeRead()
  vm.closed = true
  await late
  expect(toast).toHaveBeenCalledOnce()
  expect(list.items[0]).toBe(item)
})

it.each<[string, Fault]>([
  ['is empty', { status: 200, text: '' }],
  ['gets lost', 'lose'],
])('opens only the first of two notifications that are tapped quickly, also if the response %s', async (_, fault) => {
  const site = mockSite()
  const list = new ListController({ apiService: 'notification/fetch', itemModel: Notification })
  await list.loadMore()
  const [first, second] = list.items
  site.next('notification/makeread', fault)
  await Promise.all([first!, second!].map(item => new NotificationActions(item, list).makeRead()))
  expect(site.asked('notification/makeread')).toEqual([{ iNotificationId: first!.getId() }])
  expect(list.items[0]).toBe(second)
})

it('loads the open screen again if the notification leads there', async () => {
  const site = mockSite()
  router.addRoute({ path: '/app/news/7', component: {} })
  await router.push('/app/news/7')
  const [list, news] = ['notification/fetch', 'comment/listallcomments'].map(
    apiService => new ListController({ apiService, itemModel: Notification }),
  )
  await Promise.all([list!.loadMore(), news!.loadMore()])
  const item = list!.items[0]!.merge({ sType: 'news', sResourceType: 'news', iResourceId: 7 })
  await new NotificationActions(item, list!).makeRead()
  await expect.poll(() => site.asked('comment/listallcomments')).toHaveLength(2)
})
