import { relationsOf } from './content/relations.ts'
import { isFound, page, type SitePart } from './site.ts'

const member: SitePart = site => ({
  requests: {
    'member/form_search': () => ({
      gender_options: [
        { key: 1, val: 'Male' },
        { key: 2, val: 'Female' },
      ],
    }),
    'member/fetch': ({ data }) => {
      const found = relationsOf(site).rows(
        ({ sTitle, sEmail, imgIcon }) => isFound(data.sSearch, sTitle, sEmail) && (data.bHasPhoto !== '1' || !!imgIcon),
      )
      return page(found, data.iPage, data.iLimit)
    },
  },
})

export default member
