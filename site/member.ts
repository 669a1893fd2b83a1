import { isNamedLike, relationsOf } from './content/relations.ts'
import { page, type SitePart } from './site.ts'

const member: SitePart = site => ({
  requests: {
    'member/form_search': () => ({
      gender_options: [
        { key: 1, val: 'Male' },
        { key: 2, val: 'Female' },
      ],
    }),
    'member/fetch': ({ data }) => {
      const isWanted = isNamedLike(data.sSearch)
      const found = relationsOf(site).rows(member => isWanted(member) && (data.bHasPhoto !== '1' || !!member.imgIcon))
      return page(found, data.iPage, data.iLimit)
    },
  },
})

export default member
