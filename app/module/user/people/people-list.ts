import { peopleOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { English } from '@/global/language/language'
import { $viewer } from '@/global/session/viewer'
import { Channel, Member } from '../user'

interface PeopleSettings {
  api: string
  /** The screen's title. For suggestions, it's shown above the rows, because it's often too long for the title bar. */
  title: English
  empty?: English
  /** Replaces `empty` for members whose own list is empty. */
  ownEmpty?: English
  /** The rows are categories of articles, which the site calls channels, and not members. */
  isChannel?: boolean
  sType?: string
}

/** The lists of people whom a member follows, who follow them, or whom the site suggests. */
export const peopleLists = {
  following: { api: 'user/getFollowing', title: 'Following', ownEmpty: "You don't follow anybody yet." },
  followingAuthor: {
    api: 'user/getFollowing',
    title: 'Following',
    ownEmpty: "You don't follow any authors yet.",
    sType: 'authors',
  },
  followingChannel: {
    api: 'user/getFollowing',
    title: 'Following',
    ownEmpty: "You don't follow any categories yet.",
    empty: 'No channels found',
    sType: 'channel',
    isChannel: true,
  },
  followers: { api: 'user/getFollowers', title: 'Followers', ownEmpty: 'Nobody follows you yet.' },
  people: { api: 'user/getDiscoverPeople', title: 'People you might like to follow' },
  channels: {
    api: 'user/getDiscoverChannel',
    title: 'Categories you might like to follow',
    empty: 'No channels found',
    isChannel: true,
  },
  authors: { api: 'user/getDiscoverAuthor', title: 'Authors you might like to follow', empty: 'No authors found' },
  mentors: { api: 'user/getDiscoverMentors', title: 'Aimwell Mentors', empty: 'No authors found' },
  // In the site's names, "Now" stands for "know".
  mightKnow: { api: 'user/getDiscoverPeopleMightNow', title: 'People you might know' },
} satisfies Record<string, PeopleSettings>

export type PeopleKind = keyof typeof peopleLists

/** The lists of people, authors and categories that a member follows. `path` is the last part of a list's address. */
export const followingTabs = [
  { id: 'following', label: 'People', path: 'following' },
  { id: 'followingAuthor', label: 'Authors', path: 'following_author' },
  { id: 'followingChannel', label: 'Categories', path: 'following_channel' },
] as const

export class PeopleList extends ListController<Member> {
  /** Whether the rows have a button to follow somebody. Not in the list of the member's own followers. */
  readonly canFollow: boolean
  readonly isOwn: boolean

  /** `iUserId` is the member whose list it is. Suggestions need no id, because they're for the signed-in member. */
  constructor(name: PeopleKind, iUserId?: string | number) {
    const { api, isChannel, sType, empty = 'No users found', ownEmpty }: PeopleSettings = peopleLists[name]
    const isOwn = $viewer.is(iUserId)
    super({
      apiService: api,
      itemModel: isChannel ? Channel : Member,
      query: {
        iLimit: 10,
        fields: 'id,title,imgIcon,followers',
        ...(iUserId !== undefined && { iUserId }),
        ...(sType && { sType }),
      },
      // Keeps the row of somebody whom the member has just followed or unfollowed, even if the site no longer lists them.
      keepsDone: true,
      emptyText: (isOwn && ownEmpty) || empty,
      icon: peopleOutline,
    })
    this.isOwn = isOwn
    const isOwnFollowers = isOwn && name === 'followers'
    this.canFollow = !isOwnFollowers
  }
}
