import { goalsOf } from '../content/goals.ts'
import { toPerson } from '../content/members.ts'
import { getPage, isFound, type SitePart } from '../site.ts'

const others = [
  {
    type: 'core_link',
    url: 'https://example.com/running',
    img: '/picture/running.svg',
    title: 'How to begin running &amp; keep at it',
    description: 'Twelve weeks that lead from the first walk around the block to half an hour without a break.',
  },
  // A type of item that the app has no screen for.
  { id: 7, type: 'lottery', img: '', title: 'Win a pair of running shoes', description: '' },
]

const search: SitePart = site => ({
  requests: {
    'search/fetch': ({ data }) => {
      const goals = goalsOf(site).map(({ id, title, photo }) => ({
        id,
        type: 'goal',
        title,
        img: photo,
        description: 'Goal',
      }))
      const people = site.members.map(member => ({ ...toPerson(member), description: 'Member' }))
      const found = [...goals, ...people, ...others].filter(({ title }) => isFound(data.sSearch, title))
      return getPage<object>(found, data.iPage, data.iLimit)
    },
  },
})

export default search
