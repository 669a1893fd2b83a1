import { createApp, h, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing'
import MentorMaps from './mentor-maps.vue'

it('treats an empty response as the end of a mentor’s maps', async () => {
  useSite()
  const { alert } = useDialogs()
  const maps = ref()
  createApp(() => h(MentorMaps, { iUserId: 6, ref: maps })).mount(document.createElement('div'))
  vi.mocked(fetch).mockResolvedValueOnce(new Response(''))
  await maps.value.refresh()
  expect(fetch).toHaveBeenCalledOnce()
  expect(alert).not.toHaveBeenCalled()
})
