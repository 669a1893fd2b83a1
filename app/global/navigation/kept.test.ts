import { expect, it, onTestFinished } from 'vitest'
import { type Component, createApp, defineComponent, h } from 'vue'
import { RouterView } from 'vue-router'
import { $site } from '@/settings/site'
import { sessionEnds } from '@/global/session/session'
import { type Kept, useKept } from './kept'
import { $history, router } from './router'

let kept: Kept | undefined
const Screen = defineComponent(() => {
  kept = useKept()
  return () => h('p')
})
for (const path of ['/a', '/b', '/c']) router.addRoute({ path, component: Screen })
router.addRoute({ path: '/form', component: Screen, meta: { history: false } })

/** Answers what the screen finds there from the last time, and leaves its own address. */
async function arrive(go: () => unknown) {
  const arrived = new Promise<void>(done => {
    const stop = router.afterEach(() => {
      stop()
      setTimeout(done)
    })
  })
  go()
  await arrived
  const last = kept?.get('place')
  kept?.set('place', router.currentRoute.value.path)
  return last
}
const open = (path: string) => arrive(() => router.push(path))
const back = () => arrive(() => $history.back())

it('keeps what a screen leaves for the way back to it, and for nothing else', async () => {
  localStorage.setItem('token', 'sample-token')
  await router.push('/a')
  const slots = { default: ({ Component, route }: any) => h(Component, { key: route.path }) }
  const app = createApp(() => h(RouterView as Component, null, slots))
  app.use(router).mount(document.createElement('div'))
  onTestFinished(() => app.unmount())

  await open('/b')
  await open('/a')
  await open('/b')
  await open('/form')
  expect(kept).toBeUndefined()
  expect(await back()).toBe('/b')
  expect(await back()).toBe('/a')
  await open('/b')
  expect(await open('/a')).toBeUndefined()

  await open('/b')
  await open('/c')
  sessionEnds.emit()
  $site.home = 'b'
  expect(await back()).toBeUndefined()
})
