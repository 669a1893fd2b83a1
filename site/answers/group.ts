import { topicBoardOf } from '../content/discussions.ts'
import { eventsOf } from '../content/events.ts'
import { groupCategories, groupsOf, type SiteGroup } from '../content/groups.ts'
import { now } from '../content/days.ts'
import { musicOf } from '../content/music.ts'
import { toPerson } from '../content/members.ts'
import { photosOf } from '../content/photos.ts'
import { relationsOf } from '../content/relations.ts'
import { drop, ensureMarkup, getPage, type Handler, isFound, requireItem, type SitePart, toMarkup } from '../site.ts'

const choices = {
  categoryOptions: groupCategories,
  viewOptions: [
    { id: 'everyone', title: 'Everyone' },
    { id: 'member', title: 'Members of the group' },
  ],
  commentOptions: [
    { id: 'registered', title: 'Everybody who is signed in' },
    { id: 'member', title: 'Members of the group' },
  ],
}

const group: SitePart = site => {
  const groups = groupsOf(site)
  const withGroup = requireItem(({ iGroupId }) => groups.find(({ id }) => id === Number(iGroupId)))

  const serializeMembership = (group: SiteGroup, memberId: number) => ({
    iGroupId: group.id,
    bIsOwner: group.owner === memberId,
    bIsMember: group.members.has(memberId),
    bIsNeedApprove: !!group.isClosed,
    bOfficer: group.officers.has(memberId),
    bIsInvited: group.invited.has(memberId),
    bRequestedMembership: group.asking.has(memberId),
  })
  const countMusic = (kind: 'song' | 'album', groupId: number) =>
    musicOf(site)[kind].filter(({ parent }) => parent === `group ${groupId}`).length
  const serializeGroup = (group: SiteGroup, me: number) => {
    const isMember = group.members.has(me)
    const photos = photosOf(site).photos.filter(({ parent }) => parent === `group/${group.id}`)
    return {
      iGroupId: group.id,
      sTitle: group.title,
      sDescription: group.description,
      sCategory: groupCategories.find(({ id }) => id === group.category)?.title ?? '',
      iCategoryId: String(group.category),
      iTimeStamp: group.time,
      sPhotoUrl: group.photo,
      sFullPhotoUrl: group.photo,
      iUserId: group.owner,
      user: toPerson(site.member(group.owner)!),
      aMembers: [...group.members].slice(0, 8).map(id => toPerson(site.member(id)!)),
      aPhotos: photos.slice(0, 8).map(({ iPhotoId: id, sModelType: type, url: img }) => ({ id, type, img })),
      actions: serializeMembership(group, me),
      auth: { view: group.view, comment: group.comment },
      iTotalMember: group.members.size,
      iTotalGuest: group.invited.size + group.asking.size,
      iTotalPhoto: photos.length,
      iTotalEvent: eventsOf(site).filter(({ parent }) => parent === `group ${group.id}`).length,
      iTotalTopic: topicBoardOf(site, 'group').topicsOf(group.id).length,
      iTotalVMSong: countMusic('song', group.id),
      iTotalVMAlbum: countMusic('album', group.id),
      sModule: group.id === 42 ? 'advgroup' : 'group',
      bCanView: true,
      bCanComment: isMember,
      bCanInvite: isMember,
      bCanUploadPhoto: isMember,
      bCanCreateEvent: isMember,
      bCanCreateTopic: isMember,
    }
  }
  const serializeMember = (group: SiteGroup, memberId: number) => {
    const { iUserId, sTitle, imgIcon } = site.member(memberId)!
    return { iUserId, sTitle, sPhotoUrl: imgIcon, actions: serializeMembership(group, memberId) }
  }

  type Change = (group: SiteGroup, id: number) => unknown
  /**
   * Creates the handler of an action that changes a membership, such as joining a group. A request can name another member
   * in `iUserId`. The handler returns the member's new relation to the group.
   */
  const createMembershipHandler = (run: Change): Handler =>
    withGroup((group, { me, data }) => {
      const id = Number(data.iUserId ?? me.iUserId)
      run(group, id)
      if (!data.iUserId) return { result: { actions: serializeMembership(group, id) } }
      const { iGroupId: _, ...actions } = serializeMembership(group, id)
      return { result: { actions } }
    })
  const join: Change = ({ invited, asking, members }, id) => {
    invited.delete(id)
    asking.delete(id)
    members.add(id)
  }
  const leave: Change = ({ members, officers }, id) => [members.delete(id), officers.delete(id)]
  const reject: Change = ({ invited, asking }, id) => [invited.delete(id), asking.delete(id)]

  const updateGroup = (group: SiteGroup, { data, files }: Parameters<Handler>[0]) => {
    Object.assign(group, {
      title: toMarkup(data.sTitle),
      description: ensureMarkup(data.sDescription),
      category: Number(data.iCategoryId ?? 0),
      view: data.auth_view,
      comment: data.auth_comment,
      ...(files[0] && { photo: files[0].url }),
    })
    return { iGroupId: group.id }
  }

  return {
    allows: ['group.view', 'group.create', 'group.edit', 'group.delete'],
    requests: {
      'group/categories': () => groupCategories,
      'group/fetch': ({ data, me }) => {
        const found = groups.filter(
          ({ title, members, category }) =>
            (data.sView !== 'my' || members.has(me.iUserId)) &&
            isFound(data.sSearch, title) &&
            (!Number(data.iCategoryId) || category === Number(data.iCategoryId)),
        )
        const sorted =
          data.sOrderBy === 'member_count'
            ? found.sort((a, b) => b.members.size - a.members.size)
            : found.sort((a, b) => b.time - a.time)
        return getPage(sorted, data.iPage, data.iLimit).map(group => serializeGroup(group, me.iUserId))
      },
      'group/detail': withGroup((group, { me, data }) => {
        const shown = serializeGroup(group, me.iUserId)
        if (!data.fields.includes('categoryOptions')) return shown
        return { ...shown, ...choices }
      }),

      'group/join': createMembershipHandler(join),
      'group/accept': createMembershipHandler(join),
      'group/approve': createMembershipHandler(join),
      'group/leave': createMembershipHandler(leave),
      'group/remove': createMembershipHandler(leave),
      'group/reject': createMembershipHandler(reject),
      'group/cancel': createMembershipHandler(reject),
      'group/request': createMembershipHandler(({ asking }, id) => asking.add(id)),
      'group/promote': createMembershipHandler(({ officers }, id) => officers.add(id)),
      'group/demote': createMembershipHandler(({ officers }, id) => officers.delete(id)),
      'group/delete': withGroup(group => drop(groups, group)),

      'group/members': withGroup((group, { data }) => {
        const people = data.sView === 'guest' ? [...group.asking, ...group.invited] : [...group.members]
        return getPage(people, data.iPage, data.iAmountOfMember).map(id => serializeMember(group, id))
      }),
      'group/getinvitepeople': withGroup(({ members, invited }) => {
        const { friends, rows } = relationsOf(site)
        return rows(({ iUserId }) => friends.has(iUserId) && !members.has(iUserId) && !invited.has(iUserId))
      }),
      'group/invite': withGroup(({ invited }, { data }) => {
        for (const id of data.aUserIds) invited.add(Number(id))
      }),

      'group/formadd': () => choices,
      'group/create': call => {
        const id = call.me.iUserId
        const made = {
          id: site.newId(),
          owner: id,
          photo: '',
          time: now(),
          members: new Set([id]),
          officers: new Set<number>(),
          invited: new Set<number>(),
          asking: new Set<number>(),
        } as SiteGroup
        groups.push(made)
        return { ...updateGroup(made, call), message: 'Your group was created.' }
      },
      'group/edit': withGroup(updateGroup),
    },
  }
}

export default group
