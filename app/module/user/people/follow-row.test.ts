import { expect, it } from 'vitest'
import { createApp, h, nextTick, shallowRef } from 'vue'
import { useSite } from '../../../../site/testing'
import { Member } from '../model/user'
import FollowRow from './follow-row.vue'

it('shows the answer on the record that a refresh has brought meanwhile', async () => {
  const site = useSite()
  const member = shallowRef(Member.from({ iUserId: 3, bIsFollowing: false }))
  const place = document.createElement('div')
  createApp(() => h(FollowRow, { member: member.value })).mount(place)
  const button = place.querySelector('button')!

  button.click()
  member.value = Member.from({ iUserId: 3, bIsFollowing: false })
  await nextTick()
  await expect.poll(() => button.getAttribute('aria-label')).toBe('Unfollow')
  expect(site.asked('user/follow')).toHaveLength(1)
})
