import { relationsOf } from './content/relations.ts'
import type { SitePart } from './site.ts'

/** A member's details and pictures. */
const edit: SitePart = site => ({
  requests: {
    'user/detail': ({ data, me }) => {
      const member = site.member(data.iUserId) ?? me
      const [first_name, ...rest] = member.sFullName.split(' ')
      return {
        ...relationsOf(site).row(member),
        profile: { first_name, last_name: rest.join(' '), company: '', about_me: '', gender: 2, ...member.profile },
        isProfileImg: !!member.sProfilePhotoUrl,
        sProfilePhotoUrl: member.sProfilePhotoUrl,
      }
    },
    'user/edit_info': ({ data, files, me }) => {
      me.profile = { ...me.profile, ...data }
      me.sFullName = me.sTitle = `${data.first_name} ${data.last_name}`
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
    'user/edit_cover': () => ({}),
  },
})

export default edit
