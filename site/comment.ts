import { daysAgo, now } from './content/days.ts'
import { type SiteMember, toPerson } from './content/members.ts'
import { pageAfter, refuse, type SitePart, toMarkup } from './site.ts'

const texts = [
  'Well done! One step after the other.',
  'I had the same trouble last spring. What helped me was to put my shoes beside the door in the evening, so that in the morning there was nothing left to decide. After two weeks it was simply what I did.',
  'Count me in for Saturday &lt;3',
  'There is a good plan for this at <a href="https://example.com/plan">example.com</a>.',
  'Thank you, all of you.',
]

interface Comment {
  iCommentId: number
  user: { id: number; type: string; title: string; img: string }
  sContent: string
  iTimeStamp: number
  bCanDelete: boolean
}

/** How many comments an item has when the site starts. */
const countComments = (id: unknown): number => (Number(id) * 5) % 14 || 0

const comment: SitePart = site => {
  const threads = new Map<string, Comment[]>()
  const write = (member: SiteMember, sContent: string, iTimeStamp: number): Comment => ({
    iCommentId: site.newId(),
    user: toPerson(member),
    sContent,
    iTimeStamp,
    bCanDelete: member === site.members[0],
  })
  const find = ({ iItemId, sItemType, iNote = 0 }: Record<string, unknown>) => {
    const key = [sItemType, iItemId, iNote].join()
    if (!threads.has(key)) {
      const count = countComments(iItemId)
      const member = (i: number) => site.members[(i * 3 + 1) % site.members.length]!
      threads.set(
        key,
        Array.from({ length: count }, (_, i) => write(member(i), texts[i % texts.length]!, daysAgo(count - i))),
      )
    }
    return threads.get(key)!
  }

  return {
    requests: {
      'comment/listallcomments': ({ data }) => {
        const thread = find(data)
        const isLast = (row: Comment) => row.iCommentId === Number(data.iLastCommentIdViewed)
        return pageAfter(thread, isLast, data.iAmountOfComment)
      },
      'comment/add': ({ data, me }) => {
        const row = write(me, toMarkup(data.sText), now())
        find(data).push(row)
        return row
      },
      'comment/remove': ({ data }) => {
        for (const thread of threads.values()) {
          const index = thread.findIndex(row => row.iCommentId === Number(data.iItemId))
          if (index >= 0) return void thread.splice(index, 1)
        }
        return refuse('This comment is gone.')
      },
    },
  }
}

export default comment
