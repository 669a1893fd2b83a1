import { createApp, h, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import MentorPlans from './mentor-plans.vue'

it('treats an empty response as the end of a mentor’s plans', async () => {
  mockSite()
  const { alert } = mockDialogs()
  const plans = ref()
  createApp(() => h(MentorPlans, { iUserId: 6, ref: plans })).mount(document.createElement('div'))
  vi.mocked(fetch).mockResolvedValueOnce(new Response(''))
  await plans.value.refresh()
  expect(fetch).toHaveBeenCalledOnce()
  expect(alert).not.toHaveBeenCalled()
})
