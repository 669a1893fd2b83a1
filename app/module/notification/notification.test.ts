import { expect, it } from 'vitest'
import { useSite } from '../../../site/testing'
import { ListController } from '@/global/base/ListController'
import { addPackage } from '@/global/navigation/router'
import goal from '../goal/main'
import { Notification, NotificationItemCtrl } from './notification'

it('opens and marks as read only the first of two that are tapped in a row', async () => {
  addPackage(goal)
  const site = useSite()
  const list = new ListController({ apiService: 'notification/fetch', itemModel: Notification })
  await list.loadMore()
  const [first, second] = list.items
  await Promise.all([first!, second!].map(item => new NotificationItemCtrl(item, list).makeRead()))
  expect(site.asked('notification/makeread')).toEqual([{ iNotificationId: first!.getId() }])
  expect(list.items[0]).toBe(second)
})
