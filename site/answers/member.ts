import { relationsOf } from '../content/relations.ts'
import { getPage, isFound, type SitePart } from '../site.ts'

const member: SitePart = site => ({
  requests: {
    'member/form_search': () => ({
      gender_options: [
        { key: 1, val: 'Male' },
        { key: 2, val: 'Female' },
      ],
    }),
    'member/fetch': ({ data, me }) => {
      const found = site.members.filter(
        ({ iUserId, sTitle, sEmail, imgIcon }) =>
          (data.bExcludeMe !== '1' || iUserId !== me.iUserId) &&
          isFound(data.sSearch, sTitle, sEmail) &&
          (data.bHasPhoto !== '1' || !!imgIcon),
      )
      return getPage(found, data.iPage, data.iLimit ?? data.iAmountOfMember).map(relationsOf(site).row)
    },
  },
})

export default member
