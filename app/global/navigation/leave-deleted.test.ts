import { expect, it } from 'vitest'
import { itemDeleted } from '@/global/base/item/item-events'
import { Model } from '@/global/base/item/model'
import { ItemLoader } from '@/global/base/load/item-loader'
import { storage } from '@/global/device/storage'
import { $site } from '@/settings/site'
import { mockSite } from '../../../site/testing'
import { leaveDeletedPage } from './leave-deleted'
import { $history, router } from './router'

it('goes back past all addresses of a deleted item’s page', async () => {
  const component = {}
  router.addRoute({ path: '/events', component })
  for (const path of ['/vtevent/:id', '/event/:id']) router.addRoute({ path, component, meta: { page: 'event' } })
  for (const path of ['/events', '/vtevent/5', '/event/5']) await router.push(path)
  leaveDeletedPage()
  await expect.poll(() => router.currentRoute.value.path).not.toBe('/event/5')
  expect(router.currentRoute.value.path).toBe('/events')
})

it('opens the list of the member’s own items, and goes back past the deleted page from there', async () => {
  for (const path of ['/songs', '/songs/my', '/song/:id', '/song/:id/fans'])
    router.addRoute({ path, component: {}, meta: { page: path.startsWith('/song/') ? 'song' : undefined } })
  for (const path of ['/songs', '/song/5/fans', '/song/5']) await router.push(path)
  leaveDeletedPage('/songs/my')
  await expect.poll(() => router.currentRoute.value.path).toBe('/songs/my')
  $history.back()
  await expect.poll(() => router.currentRoute.value.path).toBe('/songs')
})

it('goes back past the page of a deleted item also if the member had left it before the response', async () => {
  mockSite().next('poll/detail', { reply: { iPollId: 5 } })
  for (const path of ['/lists', '/poll/:id', '/user/:id']) router.addRoute({ path, component: {} })
  for (const path of ['/lists', '/poll/5']) await router.push(path)
  const poll = Model.from({ id: 5, sModelType: 'poll' })
  new ItemLoader(poll, 'poll/detail')
  await router.push('/user/1')
  itemDeleted.emit(poll)
  $history.back()
  await expect.poll(() => router.currentRoute.value.path).toBe('/lists')
})

it('opens the usual home screen if the app was started at the deleted item', async () => {
  router.addRoute({ path: '/' + $site.home, name: 'home', component: {} })
  router.addRoute({ path: '/blog/:id', component: {} })
  $site.home = 'blog/5'
  storage.set('token', 'any')
  $history.reset()
  await router.push('/blog/5')
  leaveDeletedPage()
  await expect.poll(() => router.currentRoute.value.name).toBe('home')
})
