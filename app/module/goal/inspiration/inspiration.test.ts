import { expect, it } from 'vitest'
import { followedOf } from '../../../../site/content/topics'
import { useSite } from '../../../../site/testing'
import { InspirationCtrl } from './inspiration'
import { TopicPickerCtrl } from './topic-picker'

it('asks nobody for topics again who has just chosen some', async () => {
  const site = useSite()
  followedOf(site).clear()
  const picker = new TopicPickerCtrl()
  picker.picked = [1, 2, 3]
  site.next('goal/saveChannel', 'slow')
  void picker.save()
  const vm = new InspirationCtrl()
  await expect.poll(() => vm.loader.isReady).toBe(true)
  expect(vm.isChoosingTopics).toBe(true)
  await expect.poll(() => vm.isChoosingTopics).toBe(false)
})
