import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { useDialogs, useSite } from '../../../../site/testing'
import { Habits } from '@/module/habit/habits'

it('sends what was typed once, also when its screen is left and opened again before the answer', async () => {
  const site = useSite()
  useDialogs()
  const scope = effectScope()
  const first = scope.run(() => new Habits())!
  first.form.title = 'Sing'
  site.next('goal/habitAdd', 'slow')
  const adding = first.addHabit()
  scope.stop()

  const second = new Habits()
  await second.loadMore()
  expect(second.form).toMatchObject({ title: 'Sing', isSending: true })
  await second.addHabit()
  await adding
  expect(second.form).toMatchObject({ title: '', isSending: false })
  await expect.poll(() => second.items[0]!.getTitle()).toBe('Sing')
  expect(site.asked('goal/habitAdd')).toHaveLength(1)
})
