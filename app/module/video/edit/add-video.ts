import { linkOutline, videocamOutline } from 'ionicons/icons'
import { pickVideo } from '@/global/file/camera'
import { t } from '@/global/language/language'
import { getPerm } from '@/global/session/permissions'
import { $viewer } from '@/global/session/viewer'
import { formScreen } from '@/global/ui/form/form-screen'
import { getVideoFields } from './video-fields'
import { askForVideoLink, getVideoHost } from './video-link'
import VideoSource from './video-source.vue'

/** The form that adds a video, as a link or a file. The video belongs to the member, or to an item such as a listing. */
export default formScreen(({ sParentType = 'user', iParentId = $viewer.get('iUserId') }) => ({
  title: 'Add Video',
  load: { api: 'video/formadd' },
  data: { title: '', description: '', tags: '', sUrl: '', sPath: '' },
  fields: ({ sUrl, sPath }, choices) => [
    ...getVideoFields(choices),
    {
      name: 'sUrl',
      label: 'Select Video URL',
      kind: VideoSource,
      inputProps: { icon: linkOutline, pick: () => askForVideoLink() },
      validate: link => !link && 'Please select video',
      show: !sPath,
    },
    {
      name: 'sPath',
      label: 'Upload Video',
      kind: VideoSource,
      inputProps: { icon: videocamOutline, pick: pickVideo, text: t('Video from your device') },
      show: !sUrl && getPerm('video.upload'),
      // A phone may read a large video for a while. If the member has chosen a link meanwhile, only that is sent.
      onChange: video => {
        if (video.sUrl) video.sPath = ''
      },
    },
  ],
  api: ({ sPath }) => (sPath ? 'video/upload' : 'video/create'),
  // The site gets the fields in this order, so the title must come before the others.
  body: ({ sUrl, sPath, title, ...otherFields }) => ({
    sVideoSource: sPath ? 'device' : 'url',
    sUrl,
    sPath,
    type: sUrl && getVideoHost(sUrl),
    title,
    parent_id: iParentId,
    parent_type: sParentType,
    ...otherFields,
    // Searches find the video.
    search: 1,
    // The site gets this field with each link, but always empty: the link itself is in `sUrl`.
    ...(sUrl && { videoUrl: '' }),
  }),
  file: 'sPath',
  sendOptions: { type: 'video', failText: 'Can not upload video' },
}))
