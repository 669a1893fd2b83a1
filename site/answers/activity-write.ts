import { emoticons, toPostMarkup } from '../content/markup.ts'
import { toPerson } from '../content/members.ts'
import { forSampleMember } from '../content/per-site.ts'
import { photosOf, toPhotoRow } from '../content/photos.ts'
import { makePost, postsOf, serializePost } from '../content/posts.ts'
import { relationsOf } from '../content/relations.ts'
import { findWallOwner } from '../content/walls.ts'
import { type Call, isFound, refuse, type SitePart } from '../site.ts'

const commonAudiences = [
  { type: 'general', id: 1, label: 'Friends' },
  { type: 'general', id: 2, label: 'Only me' },
]
const sampleAudiences = [
  { type: 'friendlist', id: 5, label: 'Riverside Runners' },
  { type: 'friendlist', id: 7, label: 'Family &amp; neighbours' },
  { type: 'group', id: 42, label: 'Night owls &amp; late risers', photo: '/picture/group-3.svg' },
]

const fieldTypes = { SPRI_GE: 'general', SPRI_FL: 'friendlist', SPRI_NE: 'network', SPRI_GR: 'group', SPRI_FR: 'user' }

const mentionableGroups = [
  { id: 42, type: 'group', title: 'Night owls &amp; late risers', img: '/picture/group-3.svg' },
]

/** Creates and changes posts in the news feed. */
const activityWrite: SitePart = site => {
  const posts = postsOf(site)
  const { friends } = relationsOf(site)
  const getAudiences = () => [
    ...commonAudiences,
    ...forSampleMember(site, sampleAudiences),
    ...site.members
      .filter(({ iUserId }) => friends.has(iUserId))
      .map(({ iUserId: id, sTitle: label, imgIcon: photo }) => ({ type: 'user', id, label, photo })),
  ]

  /** Reads a list from a request. Uploads send lists as JSON in a text field. */
  const parseList = (list: unknown) => (typeof list === 'string' ? JSON.parse(list) : (list ?? [])) as unknown[]

  const readPostFields = ({ data }: Call) => ({
    sContent: toPostMarkup(data.sContent),
    aTagFriends: parseList(data.friendValues)
      .flatMap(id => site.member(id) ?? [])
      .map(toPerson),
    aCanView: Object.entries(fieldTypes).flatMap(([field, kind]) =>
      getAudiences().filter(({ type, id }) => type === kind && parseList(data[field]).map(Number).includes(id)),
    ),
  })

  const readAttachmentFields = ({ type, ...data }: any = {}) => {
    if (type === 'photo') {
      const photo = photosOf(site).photos.find(({ iPhotoId }) => iPhotoId === Number(data.photo_id))
      return { aAttachments: photo && [toPhotoRow(photo)] }
    }
    if (!type) return {}
    const { uri, title, description, thumb } = data
    return {
      aAttachments: [
        {
          sModelType: 'core_link',
          sHref: uri ?? 'https://example.com/video',
          sTitle: title,
          sDescription: description,
          sFullPhotoUrl: thumb ?? '/picture/video.svg',
          sOriginalHostName: 'example.com',
        },
      ],
    }
  }

  const createCheckInFields = (title: string, lat: number, lon: number, sModelType: string) => ({
    aMap: { title, lat, lon },
    aAttachments: [{ sModelType, sTitle: title, fLatitude: lat, fLongitude: lon }],
  })

  /** Returns the member, group or other item on whose wall a post was written. Undefined for the author's own wall. */
  const findOtherWallOwner = ({ data: { sSubjectType, iSubjectId }, me }: Call) =>
    sSubjectType === 'user' && Number(iSubjectId) === me.iUserId
      ? undefined
      : findWallOwner(site, sSubjectType, iSubjectId)

  const addPost = (call: Call, more: object) => {
    const { me } = call
    const oObject = findOtherWallOwner(call)
    const post = makePost(site.newId(), me.iUserId, {
      ...readPostFields(call),
      ...more,
      ...(oObject && { sActionType: 'post', oObject }),
    })
    posts.unshift(post)
    return serializePost(site, post)
  }

  return {
    requests: {
      'feed/form_add': () => ({ isAdvFeed: true, emoticons }),
      'feed/emoticons': () => emoticons,
      'feed/group_privacies': getAudiences,
      'feed/get_user_groups': ({ data }) =>
        [...site.members.map(toPerson), ...mentionableGroups]
          .filter(({ title }) => isFound(data.sSearch, title))
          .slice(0, data.iLimit),

      'feed/post': call => {
        const { data } = call
        const { checkinValue, checkin_lat, checkin_long } = data
        return addPost(call, {
          ...(checkinValue && createCheckInFields(checkinValue, checkin_lat, checkin_long, 'vtfeed_map')),
          ...readAttachmentFields(data.aAttachment),
          sContent: toPostMarkup(data.sContent),
        })
      },
      'user/checkin': call => {
        const { sLocation, fLatitude, fLongitude, sStatus } = call.data
        return addPost(call, {
          ...createCheckInFields(sLocation, fLatitude, fLongitude, 'vozezezo_map'),
          sContent: toPostMarkup(sStatus),
        })
      },
      'feed/edit_post': call => {
        const post = posts.find(({ iActionId }) => iActionId === Number(call.data.iActionId))
        if (!post) return refuse('This can not be found.')
        Object.assign(post, readPostFields(call))
        return { message: 'Your post was changed.' }
      },

      'video/parser': ({ data }) => ({
        iVideoId: site.newId(),
        iPhotoId: site.newId(),
        sLink: data.sLink,
        sTitle: 'How to begin',
        sDescription: 'Five minutes for the first step.',
        sThumb: '/picture/video.svg',
      }),
      'link/preview': ({ data }) => ({
        sLink: data.sLink,
        sTitle: 'Twelve weeks to your first half marathon',
        sDescription: 'Three runs a week, one of them slow. With a table to print &amp; pin on the door.',
        sDefaultImage: '/picture/plan.svg',
      }),
    },
  }
}

export default activityWrite
