import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { mockSite } from '../../../../site/testing'
import { toggle } from '@/global/base/item/toggle'
import { $modal } from '@/global/dialog/modal'
import { $viewer } from '@/global/session/viewer'
import { Channel, Member } from '../user'
import { DiscoverPage } from './discover-page'
import { follow } from './follow'
import FollowRow from './follow-row.vue'
import { PeopleList } from './people-list'

it('shows the answer also where the page was read again meanwhile', async () => {
  const site = mockSite()
  const vm = new DiscoverPage()
  await expect.poll(() => vm.isReady).toBe(true)
  const member = vm.people.mentors.find(({ bIsFollowing }) => !bIsFollowing)!
  const place = document.createElement('div')
  createApp(FollowRow, { member }).mount(place)
  const button = place.querySelector('button')!

  // Vue ignores a click in the same millisecond in which the button was drawn.
  await new Promise(done => setTimeout(done, 5))
  button.click()
  await vm.refresh()
  expect(vm.people.mentors).toContain(member)
  await expect.poll(() => button.getAttribute('aria-label')).toMatch(/^Unfollow /)
  expect(site.asked('user/follow')).toHaveLength(1)
})

it('shows a change wherever the member stands, and also where the site refuses it', async () => {
  const site = mockSite()
  vi.spyOn($modal, 'alert').mockResolvedValue()
  const row = { iUserId: 6, sTitle: 'Ana', iFollowers: 3, bIsFollowing: 1 }
  const twin = { id: 6, sTitle: 'Running', bIsFollowing: 1 }
  site.next('user/getDiscoverAll', { reply: { mentors: [row], authors: [row], channels: [twin] } })
  const { people } = new DiscoverPage()
  await expect.poll(() => people.authors).toHaveLength(1)
  site.next('user/unfollow', 'refuse')
  const answer = toggle(people.authors[0]!, follow)
  expect(people.mentors[0]).toMatchObject({ bIsFollowing: false, iFollowers: 2 })
  expect(people.channels[0]).toMatchObject({ bIsFollowing: 1 })
  await answer
  expect(people.mentors[0]).toMatchObject({ bIsFollowing: 1, iFollowers: 3 })
})

it.each([
  [{ member: Member.from({ iUserId: 1 }) }, 0],
  [{ member: Channel.from({ id: 1 }) }, 1],
])('offers nobody to follow themselves: %j', (props, count) => {
  $viewer.set({ iUserId: 1 })
  const place = document.createElement('div')
  createApp(FollowRow, props).mount(place)
  expect(place.querySelectorAll('button')).toHaveLength(count)
})

it('speaks to members about their own lists, and offers nobody to follow themselves there', () => {
  mockSite()
  $viewer.set({ iUserId: 1 })
  const read = (iUserId: string) => {
    const { settings, canFollow } = new PeopleList('followers', iUserId)
    return [settings.emptyText, canFollow]
  }
  expect([read('1'), read('2')]).toEqual([
    ['Nobody follows you yet.', false],
    ['No users found', true],
  ])
})
