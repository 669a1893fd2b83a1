import { createApp, h, nextTick, ref } from 'vue'
import { expect, it } from 'vitest'
import type { Fault } from '../../../../site/site'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { device } from '@/global/device/state'
import { markAllOutdated } from '@/global/request/changes'
import MentorPlansPreview from './mentor-plans-preview.vue'

it('keeps a plan unfolded that is reloaded', async () => {
  const site = mockSite()
  const place = document.createElement('div')
  createApp(() => h(MentorPlansPreview, { iUserId: 6, modelValue: true })).mount(place)
  const getButton = () => place.querySelector<HTMLElement>('article [aria-expanded]')!
  await expect.poll(getButton).toBeTruthy()
  getButton().click()
  site.next('goal/goalMentorTemplate', {
    change: plans => (plans as object[]).map(plan => ({ ...plan, title: 'Renamed' })),
  })
  markAllOutdated()
  device.isInBackground = true
  await nextTick()
  device.isInBackground = false
  await expect.poll(() => place.textContent).toContain('Renamed')
  expect(getButton().getAttribute('aria-expanded')).toBe('true')
})

it.each<[string, Fault, shown: boolean, alerts: number]>([
  ['adds the tab once it has found plans', { reply: [{ id: 1, title: 'Learn to swim' }] }, true, 0],
  ['shows nothing if there are none', { reply: 0 }, false, 0],
  ['shows nothing after a refusal', 'refuse', false, 1],
])('the preview of a mentor’s plans %s', async (_what, answer, isShown, alerts) => {
  const site = mockSite()
  const { alert } = mockDialogs()
  site.next('goal/goalMentorTemplate', answer)
  const hasPlans = ref(false)
  const place = document.createElement('div')
  const update = (value?: boolean) => (hasPlans.value = !!value)
  createApp(() =>
    h(MentorPlansPreview, { iUserId: 6, modelValue: hasPlans.value, 'onUpdate:modelValue': update }),
  ).mount(place)

  expect(place.textContent).toBe('')
  await expect.poll(() => [hasPlans.value, alert.mock.calls.length]).toEqual([isShown, alerts])
  await expect.poll(() => place.textContent.includes('Learn to swim')).toBe(isShown)
  expect(site.calls).toMatchObject([{ method: 'POST', data: { iLimit: 2, iPage: 1, iUserId: 6 } }])
})
