import { expect, it } from 'vitest'
import { useDialogs } from '../../../site/testing'
import { $history, router, step } from './router'

it('says so when a screen can not be reached, and stays', async () => {
  const { alert } = useDialogs()
  router.addRoute({ path: '/here', component: {} })
  router.addRoute({ path: '/there', component: () => Promise.reject(new Error('offline')) })
  await router.push('/here')
  await router.push('/there').catch(() => {})
  expect(alert).toHaveBeenCalledOnce()
  expect(router.currentRoute.value.path).toBe('/here')
})

it('tells a step forward from the way back that it overtakes', async () => {
  let mayEnter = () => {}
  const entrance = new Promise<void>(done => (mayEnter = done))
  for (const path of ['/first', '/second', '/third']) router.addRoute({ path, component: {} })
  await router.push('/first')
  await router.push('/second')
  router.beforeResolve(({ path }) => (path === '/first' ? entrance.then(() => true) : true))
  $history.back()
  await new Promise(done => setTimeout(done))
  await router.push('/third')
  mayEnter()
  expect([router.currentRoute.value.path, step.value]).toEqual(['/third', 'forward'])
})
