import { ensureMarkup, type SitePart, toMarkup } from '../../site.ts'

/** Changes a member's details and profile picture. */
const edit: SitePart = () => ({
  requests: {
    // Ignores `sImgSrc`, the picture's path on the phone. The picture itself is among the files.
    'user/edit_info': ({ data: { sImgSrc, ...data }, files, me }) => {
      const [first_name, last_name, company] = [data.first_name, data.last_name, data.company].map(toMarkup)
      me.profile = {
        ...me.profile,
        ...data,
        first_name,
        last_name,
        company,
        about_me: ensureMarkup(data.about_me ?? ''),
      }
      me.sFullName = me.sTitle = `${first_name} ${last_name}`
      const picture = files[0]?.url
      if (picture) me.imgIcon = me.sProfilePhotoUrl = picture
      return {
        message: 'Your profile was saved.',
        ...(picture && { user_image: picture, big_user_image: picture }),
      }
    },
    'user/edit_avatar': ({ files, me }) => {
      me.imgIcon = me.sProfilePhotoUrl = files[0]!.url
      return { user_image: me.imgIcon, big_user_image: me.imgIcon }
    },
    'user/edit_cover': ({ files, me }) => void (me.sCoverUrl = files[0]!.url),
  },
})

export default edit
