import type { SiteMember } from './members.ts'
import { atFirst, isNew, perMember } from './per-site.ts'

/** How a member stands to the others. */
export const relationsOf = perMember(site => {
  const start = (ids: number[]) => new Set(atFirst(site, ids))
  const relations = {
    friends: start([2, 3, 4, 5, 7, 11]),
    /** Who has been asked to become a friend, and who asks. */
    asked: start([8]),
    // The mentor asks each new member, who can write only to friends.
    askedBy: new Set(site === site.root ? [9, 12, 14] : [6]),
    blocked: start([10, 13]),
    following: start([2, 5, 6]),
  }
  return {
    ...relations,
    /** The others that fit, as a list of members shows them. */
    rows: (fits: (member: SiteMember) => boolean) =>
      site.members.filter(member => member !== site.me && fits(member)).map(member => toRow(member, relations)),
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
  iMutualFriends: Math.min(member.iUserId % 4, friends.size),
  iFollowers: (isNew(member.iUserId) ? 0 : (member.iUserId * 13) % 40) + Number(following.has(member.iUserId)),
  isFriend: friends.has(member.iUserId),
  isSentRequest: asked.has(member.iUserId),
  isSentRequestBy: askedBy.has(member.iUserId),
  isBlocked: blocked.has(member.iUserId),
  bIsFollowing: following.has(member.iUserId),
})
