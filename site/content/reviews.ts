import type { Site } from '../site.ts'
import { businessesOf } from './businesses.ts'
import { daysAgo } from './days.ts'
import { isNew, perSite } from './per-site.ts'

export interface SiteReview {
  id: number
  /** The id of the reviewed item. */
  parent: number
  by: number
  stars: number
  title: string
  text: string
  time: number
}

type Sketch = [stars: number, title: string, text: string]

const sketches: Sketch[] = [
  [5, 'Just as described', 'Everything was as it should be, and there was tea &amp; cake on top.'],
  [
    4,
    '',
    'I came with a long list of questions and went home with answers to all of them. It took an hour more than planned, because we found out that we had been at the same school. <b>Bring a bag</b>: it is heavier than it looks. And if you come by train, take the second exit, for the first one leads to the other side of the river, from where it is half an hour on foot.',
  ],
  [3, 'Good, but far away', 'Ninety minutes each way.'],
  [5, '', 'Again any time.'],
  [2, 'Not for me &lt;3', ''],
]

/** The id of a review begins with the id of the reviewed item. */
const makeReviewId = (parent: number, n: number) => parent * 1000 + n

const counts: Record<string, (site: Site, id: number) => number | undefined> = {
  vtlisting: (_site, id) => (id % 10 === 2 ? 24 : (id * 3) % 11),
  vtbusinesspages: (site, id) => businessesOf(site).find(business => business.id === id)?.reviews,
}

function createReviewStore(countSampleReviews: (id: number) => number | undefined) {
  let last = 100
  const parents = new Map<number, SiteReview[]>()
  const getReviews = (parent: unknown): SiteReview[] => {
    const id = Number(parent)
    if (!parents.has(id)) {
      const make = (_: unknown, i: number): SiteReview => {
        const [stars, title, text] = sketches[i % sketches.length]!
        // The sample member has written the first review of every second item.
        const by = i || id % 2 === 0 ? ((id + i * 3) % 13) + 2 : 1
        return { id: makeReviewId(id, i + 1), parent: id, by, stars, title, text, time: daysAgo(i * 5 + 0.4) }
      }
      // Items that members create have no reviews at first.
      parents.set(id, Array.from({ length: (!isNew(id) && countSampleReviews(id)) || 0 }, make))
    }
    return parents.get(id)!
  }
  return {
    of: getReviews,
    find: (id: unknown) => getReviews(Math.floor(Number(id) / 1000)).find(review => review.id === Number(id)),
    newId: (parent: number) => makeReviewId(parent, ++last),
    getRating(parent: unknown): number {
      const stars = getReviews(parent).map(({ stars }) => stars)
      return stars.length ? stars.reduce((sum, one) => sum + one) / stars.length : 0
    },
  }
}

const allOf = perSite(() => new Map<string, ReturnType<typeof createReviewStore>>())

/** The reviews of all listings ("vtlisting") or all business pages ("vtbusinesspages"). */
export function reviewStoreOf(site: Site, reviewedType: string) {
  const all = allOf(site)
  if (!all.has(reviewedType))
    all.set(
      reviewedType,
      createReviewStore(id => counts[reviewedType]!(site, id)),
    )
  return all.get(reviewedType)!
}
