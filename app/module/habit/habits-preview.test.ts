import { createApp, h, nextTick, ref } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { habitsOf } from '../../../site/content/habits'
import { mockDialogs, mockSite } from '../../../site/testing'
import { itemDeleted } from '@/global/base/item/item-events'
import { visits } from '@/global/visit/while-open'
import { Habit } from './habit'
import HabitsPreview from './habits-preview.vue'

async function open(id: number, answer?: string) {
  const site = mockSite()
  const { alert } = mockDialogs()
  if (answer !== undefined) vi.mocked(fetch).mockResolvedValueOnce(new Response(answer))
  const has = ref<boolean>()
  const place = document.createElement('div')
  const app = createApp(() =>
    h(HabitsPreview, {
      iUserId: id,
      modelValue: has.value,
      'onUpdate:modelValue': (value?: boolean) => (has.value = value),
    }),
  )
  app.mount(place)
  onTestFinished(() => app.unmount())
  await expect.poll(() => has.value !== undefined || place.textContent).toBeTruthy()
  await nextTick()
  return { site, alert, has, place }
}

it('shows two habits of a mentor, and lets the member adopt each of them only once', async () => {
  const [visit] = visits.value
  // The member has opened another screen before the site has answered.
  visits.value = [99, visit!]
  const { site, has, place } = await open(2)
  visits.value = [visit!]
  const [, second] = place.querySelectorAll('article')
  expect([has.value, place.querySelectorAll('article').length]).toEqual([true, 2])
  second!.querySelector('button')!.click()
  await expect.poll(() => second!.textContent).toContain('Added to your habits')
  expect(second!.querySelector('button')).toBeNull()
  expect(site.asked('goal/habitAdd')).toEqual([{ title: 'Tea & a page of the diary' }])
  // The same habit is also on another tab of the profile, and there again on the next visit.
  visits.value = [visit! + 100]
  const again = await open(2)
  expect(again.place.querySelectorAll('button:not(header *)')).toHaveLength(1)
  // The member removes it from their own habits, and may adopt it again.
  itemDeleted.emit(Habit.from(habitsOf(site)[0]))
  await nextTick()
  expect(second!.querySelector('button')).toBeTruthy()
})

it.each(['[]', '0', '""', ''])('treats the response "%s" as an empty list', async answer => {
  const { alert, has, place } = await open(2, answer)
  expect([has.value, place.textContent, alert.mock.calls.length]).toEqual([false, '', 0])
})

it('has no link to all habits if none could be loaded', async () => {
  const { place } = await open(2, 'Bad gateway')
  expect(place.textContent).toContain('Try again')
  expect(place.textContent).not.toContain('View All')
})
