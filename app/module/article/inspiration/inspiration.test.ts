import { expect, it } from 'vitest'
import { followedOf } from '../../../../site/content/topics'
import { useSite } from '../../../../site/testing'
import { Inspiration } from './inspiration'
import { TopicPicker } from './topic-picker'

it('asks nobody for topics again who has just chosen some', async () => {
  const site = useSite()
  followedOf(site).clear()
  const picker = new TopicPicker()
  picker.picked = [1, 2, 3]
  site.next('goal/saveChannel', 'slow')
  void picker.save()
  const vm = new Inspiration()
  await expect.poll(() => vm.loader.isReady).toBe(true)
  expect(vm.isChoosingTopics).toBe(true)
  await expect.poll(() => vm.isChoosingTopics).toBe(false)
})
