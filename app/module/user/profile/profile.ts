import { type Count, isSameId, type Text } from '@/global/request/values'
import { dropBlankMarkup } from '@/global/text/edited'
import { ensureMarkup } from '@/global/text/markup'
import { User } from '../user'

/** What members say about themselves, as they typed it. */
interface Details {
  first_name?: Text
  /** The "Profile Title", such as "Student, pro golfer". */
  company?: Text
  about_me?: Text
  website?: Text
  facebook?: Text
  twitter?: Text
  instagram?: Text
  /** Their name in a messenger. */
  aim?: Text
  gender?: Count
  /** The birthday, as a text that the site has formatted. */
  birthdate2?: Text
}

/** The `iLevelId` of mentors. */
const MENTOR = 10

/** A member, with everything that their profile shows. */
export class Profile extends User {
  declare sProfilePhotoUrl?: string
  declare sCoverUrl?: string
  declare iLevelId?: Count
  declare sMentorType?: Text
  declare sOverview?: Text
  declare iFollowing?: Count
  declare profile?: Details | null

  getDetails(): Details {
    return this.profile || {}
  }
  /** The member's text about themselves, as markup. */
  getAbout(): string {
    return dropBlankMarkup(ensureMarkup(this.getDetails().about_me))
  }
  getOverview(): string {
    return dropBlankMarkup(ensureMarkup(this.sOverview))
  }
  isMentor(): boolean {
    return isSameId(this.iLevelId, MENTOR)
  }
}
