import { makePost, postsOf } from '../content/posts.ts'
import { makeVideo, playerTag, serializeVideo, type SiteVideo, videoCategories, videosOf } from '../content/videos.ts'
import { type Call, drop, ensureMarkup, getPage, isFound, requireItem, type SitePart, toMarkup } from '../site.ts'

const privacies = [
  { id: 'everyone', title: 'Everyone' },
  { id: 'friend', title: 'Friends &amp; followers' },
  { id: 'owner', title: 'Only Me' },
]
const choices = { categoryOptions: videoCategories, viewOptions: privacies, commentOptions: privacies }

const orders: Record<string, (video: SiteVideo) => number> = {
  creation_date: ({ iTimeStamp }) => iTimeStamp,
  view_count: ({ iTotalView }) => iTotalView,
  rating: ({ fRating }) => fRating,
}

const video: SitePart = site => {
  const videos = videosOf(site)
  const withVideo = requireItem(({ iVideoId }) => videos.find(video => video.iVideoId === Number(iVideoId)))
  const readForm = ({ title, description, tags, category_id, auth_view, auth_comment }: Call['data']) => ({
    sTitle: toMarkup(title),
    sDescription: ensureMarkup(description),
    sTags: toMarkup(tags),
    iCategoryId: Number(category_id) || 0,
    auth: { view: auth_view, comment: auth_comment },
  })

  /** Adds a video, and announces it in the news feed. */
  const addVideo = ({ data, me }: Call, source: Partial<SiteVideo>) => {
    const { parent_type, parent_id } = data
    const parent = parent_type === 'user' ? '' : `${parent_type}/${parent_id}`
    const video = makeVideo(site, { by: me.iUserId, parent, ...readForm(data), ...source })
    videos.unshift(video)
    const attachment = { sModelType: 'video', ...serializeVideo(site, video), sOriginalHostName: 'example.com' }
    postsOf(site).unshift(makePost(site.newId(), me.iUserId, { sActionType: 'video_new', aAttachments: [attachment] }))
    return { iVideoId: video.iVideoId, message: 'Your video was added.' }
  }

  return {
    allows: ['video.view', 'video.create', 'video.upload', 'video.edit', 'video.delete'],
    requests: {
      'video/fetch': ({ data, me }) => {
        const parent = data.sParentType ? `${data.sParentType}/${data.iParentId}` : ''
        const order = orders[data.sOrder]!
        const found = videos
          .filter(video => !parent || video.parent === parent)
          .filter(({ by }) => data.sView !== 'my' || by === me.iUserId)
          .filter(({ sTitle }) => isFound(data.sSearch, sTitle))
          .filter(({ iCategoryId }) => !Number(data.iCategory) || iCategoryId === Number(data.iCategory))
          .sort((a, b) => order(b) - order(a))
        return getPage(found, data.iPage, data.iLimit).map(video => serializeVideo(site, video))
      },
      'video/categories': () => videoCategories,
      'video/detail': withVideo(video => ({ ...serializeVideo(site, video), ...choices })),
      'video/formadd': () => choices,
      'video/create': call =>
        addVideo(call, {
          sEmbed: playerTag(
            toMarkup(call.data.sUrl).replace(/youtu\.be\/|youtube\.com\/watch\?v=/, 'youtube.com/embed/'),
          ),
        }),
      'video/upload': call => addVideo(call, { sVideoUrl: call.files[0]!.url }),
      'video/edit': withVideo((video, { data }) => {
        Object.assign(video, readForm(data))
        return { message: 'Your video was changed.' }
      }),
      'video/rate': withVideo((video, { data, me }) => {
        video.fRating = (video.fRating + data.iRating) / 2
        video.ratedBy.add(me.iUserId)
        return { fRating: video.fRating, message: 'Thank you for rating.' }
      }),
      'video/delete_videos': ({ data }) => {
        const ids = data.aVideos.map(Number)
        for (const video of videos.filter(({ iVideoId }) => ids.includes(iVideoId))) drop(videos, video)
      },
      'video/delete': withVideo(video => {
        drop(videos, video)
        return { message: 'Your video was deleted.' }
      }),
    },
  }
}

export default video
