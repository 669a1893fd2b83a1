import { Form } from '@/global/base/form/form'
import { type Picture, Pictures, sendPicture } from '@/global/base/form/pictures'
import { readList, readText } from '@/global/request/values'
import { pickVideo } from '@/global/file/camera'
import { sendFile } from '@/global/file/upload'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { deleteUpload } from '@/module/photo/find-uploaded'
import { askForVideoLink, getVideoHost } from '@/module/video/edit/video-link'
import VideosField from './videos-field.vue'

const LISTING = 'vtlistings_listing'

const getListingRequest = (id: string) => ({
  api: 'vtlisting/detail',
  method: 'get' as const,
  data: { iListingId: id },
})
/** Loads the listing again, to find out whether an upload without a response has arrived. */
const fetchListing = (id: string) => $http2.get<Reply>('vtlisting/detail', { iListingId: id }, { cache: false })

// Photos and videos without an id are left out, because they would count as new ones.
const readPhotos = ({ aPhoto }: Reply): Picture[] =>
  readList(aPhoto)
    .filter(({ iPhotoId }) => iPhotoId)
    .map(({ iPhotoId, sPhotoUrl, sTitle }) => ({ id: iPhotoId, src: readText(sPhotoUrl), title: sTitle }))

const readVideos = ({ aVideo }: Reply): Picture[] =>
  readList(aVideo)
    .filter(({ iVideoId }) => iVideoId)
    .map(({ iVideoId, sPhotoUrl }) => ({ id: iVideoId, src: readText(sPhotoUrl) }))

/** The form that adds and deletes a listing's photos. */
export function makePhotosForm(id: string) {
  const photos = new Pictures({
    deleteRemoved: async iPhotoIds =>
      iPhotoIds.length
        ? $http2.post('photo/delete_photos', { iPhotoIds, sItemType: 'vtlistings_photo' }, { replyNeeds: 'nothing' })
        : {},
    // If the removed photos can't be deleted, no new ones are uploaded.
    deletesFirst: true,
    loadPictures: async () => readPhotos(await fetchListing(id)),
    deleteUpload: src => deleteUpload(src, { iParentId: id, sParentType: LISTING }),
    // The site's requests name the parent in two ways. This one has both names.
    upload: src =>
      sendPicture('photo/upload', src, { iParentId: id, parent_id: id, sParentType: LISTING, parent_type: LISTING }),
  })
  return new Form({
    title: 'Add Photos',
    load: getListingRequest(id),
    fill(reply) {
      photos.showLoaded(readPhotos(reply))
      return { photos }
    },
    fields: [{ name: 'photos', label: 'Photos', kind: 'pictures' }],
    pictures: 'photos',
  })
}

/** Uploads a video from the phone, or sends the link to one. */
const sendVideo = (src: string, video: Record<string, unknown>): Promise<Reply> =>
  video.sPath
    ? sendFile('video/upload', src, video, { type: 'video', replyNeeds: 'nothing', failText: 'Can not upload video' })
    : $http2.post('video/create', video, { replyNeeds: 'nothing' })

/**
 * Returns the form that adds and deletes a listing's videos, and two functions that add one to it: a link to another site, or
 * a file from the phone.
 */
export function makeVideosEditor(id: string) {
  const parent = { parent_type: LISTING, parent_id: id, video_type: 'profile_video' }
  const videos = new Pictures({
    deleteRemoved: async aVideos =>
      aVideos.length ? $http2.post('video/delete_videos', { aVideos }, { replyNeeds: 'nothing' }) : {},
    deletesFirst: true,
    lacksTitles: true,
    loadPictures: async () => readVideos(await fetchListing(id)),
    async upload(src, _reply, { about }) {
      const reply = await sendVideo(src, { ...about, ...parent })
      if (reply.message && !form.closed) void $modal.toast(reply.message)
      return reply
    },
  })
  // `upload` sends what is in `about`, such as a temporary id. The site then gives the video another one.
  const addVideo = (src: string, about: object) => videos.add(src, { iVideoId: Date.now(), isNew: true, ...about })
  const form = new Form({
    title: 'Add Videos',
    load: getListingRequest(id),
    fill(reply) {
      videos.showLoaded(readVideos(reply))
      return { videos }
    },
    fields: [{ name: 'videos', label: 'Videos', kind: VideosField }],
    pictures: 'videos',
  })
  return {
    form,
    async addLink() {
      const sUrl = await askForVideoLink(t('Enter video URL'))
      if (sUrl) addVideo(sUrl, { sUrl, sVideoSource: 'url', type: getVideoHost(sUrl) })
    },
    async addFile(fieldName?: string) {
      const sPath = await pickVideo(fieldName)
      if (sPath) addVideo(sPath, { sPath, sVideoSource: 'device' })
    },
  }
}
