import { expect, it } from 'vitest'
import { mockDialogs } from '../../../site/testing'
import { goToPage, openAsRoot } from './navigation'
import { $history, goTo, lastDirection, router } from './router'
import { addPackage } from './routes'

it('says so when a screen can not be reached, and stays', async () => {
  const { alert } = mockDialogs()
  router.addRoute({ path: '/here', component: {} })
  router.addRoute({ path: '/there', component: () => Promise.reject(new Error('offline')) })
  await router.push('/here')
  await router.push('/there').catch(() => {})
  expect(alert).toHaveBeenCalledOnce()
  expect(router.currentRoute.value.path).toBe('/here')
})

it('knows that a navigation leads forward although it has overtaken one that leads back', async () => {
  let mayEnter = () => {}
  const entrance = new Promise<void>(done => (mayEnter = done))
  for (const path of ['/first', '/second', '/third']) router.addRoute({ path, component: {} })
  await router.push('/first')
  await router.push('/second')
  router.beforeResolve(({ path }) => (path === '/first' ? entrance.then(() => true) : true))
  $history.back()
  await new Promise(done => setTimeout(done))
  goTo('/third')
  await expect.poll(() => router.currentRoute.value.path).toBe('/third')
  mayEnter()
  expect([router.currentRoute.value.path, lastDirection.value]).toEqual(['/third', 'forward'])
})

it('does not open a screen once more if a notification leads to its second address', async () => {
  const component = async () => ({ default: {} })
  addPackage({ name: 'blog', screens: [{ path: '/blog/:id', alias: '/vtblog/:id', component }] })
  for (const path of ['/app/blog/7', '/app/vtblog/7']) await router.push(path)
  expect(router.currentRoute.value.path).toBe('/app/blog/7')
})

it('ends the way back at a first screen only if it was opened from a menu', async () => {
  const list = { page: 'songs', history: { isRoot: true } }
  for (const path of ['/app/songs', '/app/songs/:view']) router.addRoute({ path, component: {}, meta: list })
  router.addRoute({ path: '/app/heard', component: {}, meta: { page: 'songs' } })
  router.addRoute({ path: '/app/artist', component: {} })
  router.addRoute({ path: '/app/albums', component: {}, meta: { history: { isRoot: true } } })
  const follow = async (go: typeof openAsRoot, ...paths: string[]) => {
    for (const path of paths) {
      go(`#${path}`)
      await expect.poll(() => router.currentRoute.value.path).toBe(path)
    }
    return $history.hasPrev() && $history.getPrev().path
  }
  expect(await follow(openAsRoot, '/app/songs')).toBe(false)
  // Its tabs share one place in the history.
  expect(await follow(goToPage, '/app/songs/my')).toBe(false)
  expect(lastDirection.value).toBe('aside')
  // A tab that isn't a first screen has a place of its own, until the member opens one that is.
  expect(await follow(goToPage, '/app/heard')).toBe('/app/songs/my')
  expect(await follow(goToPage, '/app/songs')).toBe(false)
  expect(await follow(goToPage, '/app/artist', '/app/songs')).toBe('/app/artist')
  expect(await follow(goToPage, '/app/songs/my')).toBe('/app/artist')
  // A menu entry for the open screen leads nowhere.
  await follow(openAsRoot, '/app/songs/my')
  // Some menu entries lead to a page outside the app.
  openAsRoot('https://example.com')
  expect(await follow(goToPage, '/app/albums')).toBe('/app/songs/my')
})
