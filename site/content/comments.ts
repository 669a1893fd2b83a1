import type { Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { type SiteMember, toPerson } from './members.ts'
import { isNew, perSite } from './per-site.ts'

const texts = [
  'Well done! One step after the other.',
  'I had the same trouble last spring. What helped me was to put my shoes beside the door in the evening, so that in the morning there was nothing left to decide. After two weeks it was simply what I did.',
  'Count me in for Saturday &lt;3',
  'There is a good plan for this at <a href="https://example.com/plan">example.com</a>.',
  'Thank you, all of you.',
]

interface SiteComment {
  iCommentId: number
  user: { id: number; type: string; title: string; img: string }
  sContent: string
  iTimeStamp: number
}

/** Items that members create have no sample comments. */
const countSampleComments = (id: unknown): number => (!isNew(id) && (Number(id) * 5) % 14) || 0

export const makeComment = (site: Site, member: SiteMember, sContent: string, iTimeStamp: number): SiteComment => ({
  iCommentId: site.newId(),
  user: toPerson(member),
  sContent,
  iTimeStamp,
})

export const serializeComment = (site: Site, comment: SiteComment) => ({
  ...comment,
  bCanDelete: comment.user.id === site.me.iUserId,
})

/** The comments of every item, oldest first. */
export const threadsOf = perSite(site => {
  const threads = new Map<string, SiteComment[]>()
  return {
    all: () => [...threads.values()],
    find({ iItemId, sItemType, iNote = 0 }: Record<string, unknown>): SiteComment[] {
      const key = [sItemType, iItemId, iNote].join()
      if (!threads.has(key)) {
        const count = countSampleComments(iItemId)
        const member = (i: number) => site.members[(i * 3 + 1) % site.members.length]!
        const write = (i: number) => makeComment(site, member(i), texts[i % texts.length]!, daysAgo(count - i))
        threads.set(
          key,
          Array.from({ length: count }, (_, i) => write(i)),
        )
      }
      return threads.get(key)!
    },
  }
})
