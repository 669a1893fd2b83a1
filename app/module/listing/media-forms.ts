import { Form } from '@/global/base/form/form'
import { type Picture, Pictures, sendPicture } from '@/global/base/form/pictures'
import { type Id, readList, readText } from '@/global/request/values'
import { pickVideo } from '@/global/file/camera'
import { sendFile } from '@/global/file/upload'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { deleteUpload } from '@/module/photo/find-uploaded'
import { askForVideoLink, getVideoHost } from '@/module/video/edit/video-link'
import VideosField from './videos-field.vue'

const type = 'vtlistings_listing'

const getListingRequest = (id: string) => ({
  api: 'vtlisting/detail',
  method: 'get' as const,
  data: { iListingId: id },
})
const fetchListing = (id: string) => $http2.get<Reply>('vtlisting/detail', { iListingId: id }, { cache: false })

/** Turns the photos or videos in a response into items for `Pictures`. */
const toPictures = (rows: unknown, idName: string, titleName = ''): Picture[] =>
  readList(rows).flatMap(row =>
    row[idName] ? { id: row[idName] as Id, src: readText(row.sPhotoUrl), title: row[titleName] } : [],
  )

const readPhotos = ({ aPhoto }: Reply) => toPictures(aPhoto, 'iPhotoId', 'sTitle')
const readVideos = ({ aVideo }: Reply) => toPictures(aVideo, 'iVideoId')

/** The form that adds and deletes a listing's photos. */
export function makePhotosForm(id: string) {
  const photos = new Pictures({
    deleteRemoved: async iPhotoIds =>
      iPhotoIds.length
        ? $http2.post('photo/delete_photos', { iPhotoIds, sItemType: 'vtlistings_photo' }, { replyNeeds: 'nothing' })
        : {},
    deletesFirst: true,
    loadPictures: async () => readPhotos(await fetchListing(id)),
    deleteUpload: photo => deleteUpload(photo, { iParentId: id, sParentType: type }),
    upload: src =>
      sendPicture('photo/upload', src, { iParentId: id, parent_id: id, sParentType: type, parent_type: type }),
  })
  return new Form({
    title: 'Add Photos',
    load: getListingRequest(id),
    fill(reply) {
      photos.showLoaded(readPhotos(reply))
      return { photos }
    },
    fields: [{ name: 'photos', label: 'Photos', kind: 'pictures' }],
    api: 'photo/upload',
    sendOptions: { request: photos.saveWithForm },
  })
}

/** The form that adds and deletes a listing's videos. A new one is a file from the phone, or a link to another site. */
export function useVideosForm(id: string) {
  const parent = { parent_type: type, parent_id: id, video_type: 'profile_video' }
  const videos = new Pictures({
    deleteRemoved: async aVideos =>
      aVideos.length ? $http2.post('video/delete_videos', { aVideos }, { replyNeeds: 'nothing' }) : {},
    deletesFirst: true,
    lacksTitles: true,
    loadPictures: async () => readVideos(await fetchListing(id)),
    async upload(src, _reply, { about }) {
      const video = { ...about, ...parent }
      const reply: Reply = about?.sPath
        ? await sendFile('video/upload', src, video, {
            type: 'video',
            replyNeeds: 'nothing',
            failText: 'Can not upload video',
          })
        : await $http2.post('video/create', video, { replyNeeds: 'nothing' })
      if (reply.message && !form.closed) void $modal.toast(reply.message)
      return reply
    },
  })
  const addVideo = (src: string, about: object) => videos.add(src, { iVideoId: Date.now(), isNew: true, ...about })
  const form = new Form({
    title: 'Add Videos',
    load: getListingRequest(id),
    fill(reply) {
      videos.showLoaded(readVideos(reply))
      return { videos }
    },
    fields: [{ name: 'videos', label: 'Videos', kind: VideosField }],
    api: 'video/create',
    sendOptions: { request: videos.saveWithForm },
  })
  return {
    form,
    async addLink() {
      const sUrl = await askForVideoLink(t('Enter video URL'))
      if (sUrl) addVideo(sUrl, { sUrl, sVideoSource: 'url', type: getVideoHost(sUrl) })
    },
    async addFile() {
      const sPath = await pickVideo()
      if (sPath) addVideo(sPath, { sPath, sVideoSource: 'device' })
    },
  }
}
