import type { SiteMember } from './members.ts'
import { forSampleMember, isNew, perMember } from './per-site.ts'

/** A member's friends, friend requests, blocked members and so on, by their ids. */
export const relationsOf = perMember(site => {
  const createSampleSet = (ids: number[]) => new Set(forSampleMember(site, ids))
  const relations = {
    friends: createSampleSet([2, 3, 4, 5, 7, 11]),
    /** Members to whom this one has sent a friend request. */
    asked: createSampleSet([8]),
    /** Members who have sent this one a friend request. New members get one from a mentor, to have somebody to write to. */
    askedBy: new Set(site === site.root ? [9, 12, 14] : [6]),
    blocked: createSampleSet([10, 13]),
    following: createSampleSet([2, 5, 6]),
  }
  return {
    ...relations,
    /** Returns the other members that match, as rows of a list. */
    rows: (fits: (member: SiteMember) => boolean) =>
      site.members.filter(member => member !== site.me && fits(member)).map(member => toMemberRow(member, relations)),
    row: (member: SiteMember) => toMemberRow(member, relations),
  }
})

type Relations = Record<'friends' | 'asked' | 'askedBy' | 'blocked' | 'following', Set<number>>

const toMemberRow = (member: SiteMember, { friends, asked, askedBy, blocked, following }: Relations) => ({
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
