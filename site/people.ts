import type { SiteMember } from './members.ts'
import { page, type SitePart } from './site.ts'

/** Friends, following and the member's own details. */
const people: SitePart = site => {
  const friends = new Set([2, 3, 4, 5, 7, 11])
  const asked = new Set([8])
  const askedBy = new Set([9])
  const blocked = new Set<number>()
  const following = new Set([2, 5, 6])
  const joined = new Set([101])
  const channels = ['Health &amp; Fitness', 'Career', 'Mindfulness', 'Money', 'Family'].map((sTitle, i) => ({
    id: 101 + i,
    sTitle,
    imgIcon: `/picture/channel-${i}.svg`,
    iFollowers: i * 7,
  }))

  const toRow = (member: SiteMember) => ({
    id: member.iUserId,
    iUserId: member.iUserId,
    sTitle: member.sTitle,
    sPhotoUrl: member.imgIcon,
    imgIcon: member.imgIcon,
    iMutualFriends: member.iUserId % 4,
    iFollowers: (member.iUserId * 13) % 40,
    isFriend: friends.has(member.iUserId),
    isSentRequest: asked.has(member.iUserId),
    isSentRequestBy: askedBy.has(member.iUserId),
    isBlocked: blocked.has(member.iUserId),
    bIsFollowing: following.has(member.iUserId),
  })
  const others = () => site.members.slice(1)
  const rows = (ids: (member: SiteMember) => boolean) => others().filter(ids).map(toRow)
  const toChannel = (channel: (typeof channels)[number]) => ({ ...channel, bIsFollowing: joined.has(channel.id) })
  const find = (text: string) => (member: SiteMember) =>
    `${member.sTitle} ${member.sEmail}`.toLowerCase().includes((text ?? '').toLowerCase())

  /** Puts a member in one of the sets, or in none. */
  const relate =
    (to?: Set<number>) =>
    ({ data }: { data: Record<string, any> }) => {
      for (const set of [friends, asked, askedBy]) set.delete(Number(data.iUserId))
      to?.add(Number(data.iUserId))
      return {}
    }
  const turn =
    (set: Set<number>, field: string, on: boolean) =>
    ({ data }: { data: Record<string, any> }) => {
      if (on) set.add(Number(data[field]))
      else set.delete(Number(data[field]))
      return {}
    }
  const suggest = () => rows(member => !following.has(member.iUserId) || member.iUserId % 2 === 0)

  return {
    requests: {
      'friend/fetch': ({ data }) =>
        page(
          rows(member => friends.has(member.iUserId) && find(data.sSearch)(member)),
          data.iPage,
          data.iAmountOfFriend,
        ),
      'friend/add': relate(asked),
      'friend/delete': relate(),
      'friend/cancelrequest': relate(),
      'friend/confirm': relate(friends),
      'friend/deny': relate(),
      'user/block': call => {
        blocked.add(Number(call.data.iUserId))
        return relate()(call)
      },
      'user/unblock': turn(blocked, 'iUserId', false),

      'member/form_search': () => ({
        gender_options: [
          { key: 1, val: 'Male' },
          { key: 2, val: 'Female' },
        ],
      }),
      'member/fetch': ({ data }) =>
        page(
          rows(member => find(data.sSearch)(member) && (data.bHasPhoto !== '1' || !!member.imgIcon)),
          data.iPage,
          data.iLimit,
        ),

      'user/follow': turn(following, 'iUserId', true),
      'user/unfollow': turn(following, 'iUserId', false),
      'user/joinChannel': turn(joined, 'iChannelId', true),
      'user/leaveChannel': turn(joined, 'iChannelId', false),
      'user/getFollowing': ({ data }) =>
        data.sType === 'channel'
          ? page(channels.filter(channel => joined.has(channel.id)).map(toChannel), data.iPage, data.iLimit)
          : page(
              rows(member => following.has(member.iUserId)),
              data.iPage,
              data.iLimit,
            ),
      'user/getFollowers': ({ data }) =>
        page(
          rows(member => member.iUserId % 2 === 0),
          data.iPage,
          data.iLimit,
        ),
      'user/getDiscoverPeople': ({ data }) => page(suggest(), data.iPage, data.iLimit),
      'user/getDiscoverAuthor': ({ data }) => page(suggest(), data.iPage, data.iLimit),
      'user/getDiscoverMentors': ({ data }) => page(suggest(), data.iPage, data.iLimit),
      'user/getDiscoverPeopleMightNow': ({ data }) => page(suggest(), data.iPage, data.iLimit),
      'user/getDiscoverChannel': ({ data }) => page(channels.map(toChannel), data.iPage, data.iLimit),
      'user/getDiscoverAll': () => ({
        partners: rows(member => friends.has(member.iUserId)).slice(0, 2),
        mentors: rows(member => member.iUserId % 5 === 1).slice(0, 3),
        authors: suggest().slice(0, 3),
        channels: channels.slice(0, 3).map(toChannel),
      }),

      'user/detail': ({ data, me }) => {
        const member = site.member(data.iUserId) ?? me
        const [first_name, ...rest] = member.sFullName.split(' ')
        return {
          ...toRow(member),
          profile: { first_name, last_name: rest.join(' '), company: '', about_me: '', gender: 2, ...member.profile },
          isProfileImg: !!member.sProfilePhotoUrl,
          sProfilePhotoUrl: member.sProfilePhotoUrl,
        }
      },
      'user/edit_info': ({ data, files, me }) => {
        me.profile = { ...me.profile, ...data }
        me.sFullName = me.sTitle = `${data.first_name} ${data.last_name}`
        const picture = files[0]?.url
        if (picture) me.imgIcon = me.sProfilePhotoUrl = picture
        return {
          message: 'Your profile was saved.',
          ...(picture && { user_image: picture, big_user_image: picture }),
        }
      },
      'user/edit_avatar': ({ files, me }) => {
        me.imgIcon = me.sProfilePhotoUrl = files[0]!.url
        return { user_image: me.imgIcon, big_user_image: me.imgIcon }
      },
      'user/edit_cover': () => ({}),
    },
  }
}

export default people
