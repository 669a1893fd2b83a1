import type { SiteMember } from './members.ts'
import { perSite } from './per-site.ts'

/** How the first member stands to the others. */
export const relationsOf = perSite(site => {
  const relations = {
    friends: new Set([2, 3, 4, 5, 7, 11]),
    /** Who has been asked to become a friend, and who asks. */
    asked: new Set([8]),
    askedBy: new Set([9, 12, 14]),
    blocked: new Set([10, 13]),
    following: new Set([2, 5, 6]),
  }
  return {
    ...relations,
    /** The others that fit, as a list of members shows them. */
    rows: (fits: (member: SiteMember) => boolean) =>
      site.members
        .slice(1)
        .filter(fits)
        .map(member => toRow(member, relations)),
    row: (member: SiteMember) => toRow(member, relations),
  }
})

type Relations = Record<'friends' | 'asked' | 'askedBy' | 'blocked' | 'following', Set<number>>

const toRow = (member: SiteMember, { friends, asked, askedBy, blocked, following }: Relations) => ({
  id: member.iUserId,
  iUserId: member.iUserId,
  sTitle: member.sTitle,
  sPhotoUrl: member.imgIcon,
  imgIcon: member.imgIcon,
  iMutualFriends: member.iUserId % 4,
  iFollowers: ((member.iUserId * 13) % 40) + Number(following.has(member.iUserId)),
  isFriend: friends.has(member.iUserId),
  isSentRequest: asked.has(member.iUserId),
  isSentRequestBy: askedBy.has(member.iUserId),
  isBlocked: blocked.has(member.iUserId),
  bIsFollowing: following.has(member.iUserId),
})
