import { expect, it } from 'vitest'
import { leaveDeleted } from './leave-deleted'
import { router } from './router'

it('leads past every address that the page of what was deleted had', async () => {
  const component = {}
  router.addRoute({ path: '/events', component })
  for (const path of ['/vtevent/:id', '/event/:id']) router.addRoute({ path, component, meta: { page: 'event' } })
  for (const path of ['/events', '/vtevent/5', '/event/5']) await router.push(path)
  leaveDeleted()
  await expect.poll(() => router.currentRoute.value.path).not.toBe('/event/5')
  expect(router.currentRoute.value.path).toBe('/events')
})
