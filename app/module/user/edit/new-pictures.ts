import type { Reply } from '@/global/service/http2'
import type { Member } from '@/global/service/viewer'

/** The signed-in member's new pictures, as far as a reply carries them. */
export const readPictures = ({ user_image, big_user_image }: Reply): Member => ({
  ...(user_image && { imgIcon: user_image }),
  ...(big_user_image && { sProfilePhotoUrl: big_user_image }),
})
