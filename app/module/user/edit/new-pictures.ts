import type { Reply } from '@/global/request/reply'
import type { Member } from '@/global/session/viewer'

/** The signed-in member's new pictures, as far as a reply carries them. */
export const readPictures = ({ user_image, big_user_image }: Reply): Member => ({
  ...(user_image && { imgIcon: user_image }),
  ...(big_user_image && { sProfilePhotoUrl: big_user_image }),
})
