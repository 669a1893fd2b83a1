import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { PeopleList } from '../people/people-list'
import { Profile } from './profile'
import { ProfileActions } from './profile-actions'

it.each([
  ['a friend request', 'friend/add', 'isSentRequest', (vm: ProfileActions) => vm.changeRelation('add'), false],
  ['following', 'user/follow', 'bIsFollowing', (vm: ProfileActions) => vm.onFollow(), true],
] as const)(
  'has the list that one goes back to show %s that is still on its way',
  async (_what, api, flag, act, isShownAtOnce) => {
    const site = mockSite()
    mockDialogs()
    const scope = effectScope()
    const vm = scope.run(() => new ProfileActions('4'))!
    await expect.poll(() => vm.loader.isReady).toBe(true)
    site.next(api, 'slow')
    const acting = act(vm)
    await expect.poll(() => site.asked(api).length).toBeTruthy()
    scope.stop()
    const list = new PeopleList('people')
    const shows = () => list.items.find(member => member.getId() === 4)?.[flag]
    await list.loadMore()
    expect(shows()).toBe(isShownAtOnce)
    await acting
    await expect.poll(() => shows()).toBe(true)
  },
)

it('has no words of a member where an editor has left only tags', () => {
  const member = Profile.from({ profile: { about_me: '<p></p>' }, sOverview: '<p><br></p>' })
  expect([member.getAbout(), member.getOverview()]).toEqual(['', ''])
})
