import { expect, it } from 'vitest'
import { useDialogs } from '../../../site/testing'
import { router } from './router'

it('says so when a screen can not be reached, and stays', async () => {
  const { alert } = useDialogs()
  router.addRoute({ path: '/here', component: {} })
  router.addRoute({ path: '/there', component: () => Promise.reject(new Error('offline')) })
  await router.push('/here')
  await router.push('/there').catch(() => {})
  expect(alert).toHaveBeenCalledOnce()
  expect(router.currentRoute.value.path).toBe('/here')
})
