import { relationsOf } from '../content/relations.ts'
import { getPage, type SitePart } from '../site.ts'

/** The friend requests that the current member has received. */
const friendRequest: SitePart = site => ({
  requests: {
    'notification/friendrequested': ({ data }) => {
      const waiting = [...relationsOf(site).askedBy].map(id => site.member(id)!)
      const rows = waiting.map(({ iUserId, sFullName, imgIcon }) => ({
        iResourceId: iUserId,
        sFullName,
        UserProfileImg_Url: imgIcon,
      }))
      return getPage(rows, data.iPage, 10)
    },
  },
})

export default friendRequest
