import { goalsOf } from '../../content/goals.ts'
import { isNew } from '../../content/per-site.ts'
import { relationsOf } from '../../content/relations.ts'
import { followedOf, topics } from '../../content/topics.ts'
import { getPage, type Handler, type SitePart } from '../../site.ts'

const channels = topics.map(({ id, title, photo, followers }) => ({
  id,
  sTitle: title,
  imgIcon: photo,
  iFollowers: followers,
}))

/** Handles requests to follow members and topics, and suggests others to follow. */
const people: SitePart = site => {
  const { following, rows } = relationsOf(site)
  const joined = followedOf(site)
  const serializeChannel = (channel: (typeof channels)[number]) => {
    const bIsFollowing = joined.has(channel.id)
    return { ...channel, iFollowers: channel.iFollowers + Number(bIsFollowing), bIsFollowing }
  }
  const isPartner = (id: number, me: number) =>
    goalsOf(site).some(({ owner, partners }) => owner === me && partners.some(({ iUserId }) => iUserId === id))
  const getSuggestions = () => rows(({ iUserId }) => !following.has(iUserId) || iUserId % 2 === 0)
  const listSuggestions: Handler = ({ data }) => getPage(getSuggestions(), data.iPage, data.iLimit)

  return {
    requests: {
      'user/follow': ({ data }) => void following.add(Number(data.iUserId)),
      'user/unfollow': ({ data }) => void following.delete(Number(data.iUserId)),
      'user/joinChannel': ({ data }) => void joined.add(Number(data.iChannelId)),
      'user/leaveChannel': ({ data }) => void joined.delete(Number(data.iChannelId)),
      'user/getFollowing': ({ data, me }) => {
        const isMine = Number(data.iUserId) === me.iUserId
        const isFollowed = (id: number) => (isMine ? following.has(id) : !isNew(data.iUserId) && id % 3 === 0)
        const found =
          data.sType === 'channel'
            ? channels.filter(channel => joined.has(channel.id)).map(serializeChannel)
            : rows(({ iUserId }) => isFollowed(iUserId) && (data.sType !== 'authors' || iUserId % 2 === 0))
        return getPage<object>(found, data.iPage, data.iLimit)
      },
      'user/getFollowers': ({ data }) => {
        const followers = isNew(data.iUserId) ? [] : rows(member => member.iUserId % 2 === 0)
        return getPage(followers, data.iPage, data.iLimit)
      },
      'user/getDiscoverPeople': listSuggestions,
      'user/getDiscoverAuthor': listSuggestions,
      'user/getDiscoverMentors': listSuggestions,
      'user/getDiscoverPeopleMightNow': listSuggestions,
      'user/getDiscoverChannel': ({ data }) => getPage(channels.map(serializeChannel), data.iPage, data.iLimit),
      'user/getDiscoverAll': ({ me }) => ({
        partners: rows(({ iUserId }) => isPartner(iUserId, me.iUserId)),
        mentors: rows(member => member.iUserId % 5 === 1).slice(0, 3),
        authors: getSuggestions().slice(0, 3),
        channels: channels.slice(0, 3).map(serializeChannel),
      }),
    },
  }
}

export default people
