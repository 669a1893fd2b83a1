import { effectScope, nextTick } from 'vue'
import { expect, it, vi } from 'vitest'
import { followedOf } from '../../../../site/content/topics'
import { mockSite } from '../../../../site/testing'
import * as state from '@/global/device/state'
import { Inspiration, tabs } from './inspiration'
import { TopicPicker } from './topic-picker'

it('restores the picked topics after the member has left, until the site has saved them', async () => {
  mockSite()
  let scope = effectScope()
  /** Leaves the screen, and opens it again. */
  const reopen = async () => {
    scope.stop()
    scope = effectScope()
    const picker = scope.run(() => new TopicPicker())!
    await nextTick()
    return picker
  }
  const first = await reopen()
  for (const id of [7, 8, 9]) first.toggle(id)
  const second = await reopen()
  await expect.poll(() => second.picked).toEqual([7, 8, 9])
  expect(await second.save()).toBe(true)
  expect((await reopen()).picked).toEqual([])
  scope.stop()
})

it('shows articles about the chosen topics as soon as they are saved, and not the topic picker again', async () => {
  const site = mockSite()
  followedOf(site).clear()
  const picker = new TopicPicker()
  picker.picked = [1, 2, 3]
  site.next('goal/saveChannel', 'slow')
  void picker.save()
  const vm = new Inspiration()
  await expect.poll(() => vm.loader.isReady).toBe(true)
  vm.showTab(tabs.new)
  vm.showTab(tabs.forYou)
  expect(vm.isChoosingTopics).toBe(true)
  await expect.poll(() => vm.isChoosingTopics).toBe(false)
  expect(vm.list.listData?.sType).toBe(tabs.forYou)
})

it('leaves the keyboard open if the member is on another screen when the topics are saved', () => {
  mockSite()
  const closeKeyboard = vi.spyOn(state, 'closeKeyboard')
  const vm = new Inspiration()
  vm.closed = true
  vm.showArticles()
  expect(closeKeyboard).not.toHaveBeenCalled()
})
