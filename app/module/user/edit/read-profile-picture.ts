import type { Reply } from '@/global/request/reply'
import type { Viewer } from '@/global/session/viewer'

/** The member's new profile picture in both sizes, as far as a reply has them. For `$viewer.update`. */
export const readProfilePicture = ({ user_image, big_user_image }: Reply): Viewer => ({
  ...(user_image && { imgIcon: user_image }),
  ...(big_user_image && { sProfilePhotoUrl: big_user_image }),
})
