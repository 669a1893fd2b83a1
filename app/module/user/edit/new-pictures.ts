import type { Reply } from '@/global/request/reply'
import type { Viewer } from '@/global/session/viewer'

/** The signed-in member's new pictures, as far as a reply carries them. */
export const readPictures = ({ user_image, big_user_image }: Reply): Viewer => ({
  ...(user_image && { imgIcon: user_image }),
  ...(big_user_image && { sProfilePhotoUrl: big_user_image }),
})
