import type { Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { isNew, perSite } from './per-site.ts'

export interface SiteTopicPost {
  id: number
  topic: number
  by: number
  body: string
  time: number
  photo?: string
  /** Several photos, in place of `photo`. */
  photos?: string[]
}

export interface SiteTopic {
  id: number
  /** The id of the group, forum or other item that has this topic. */
  parent: number
  title: string
  views: number
  isSticky: boolean
  watchedBy: Set<number>
  /** The posts, beginning with the one that opened the topic. */
  posts: SiteTopicPost[]
}

const titles = [
  'Read this first: how we talk to one another',
  'Which shoes for wet paths?',
  'Saturday, eight o’clock &amp; coffee afterwards',
  'What keeps you going in the third week, when nothing is new any more and the goal is still a long way off?',
  'Stretching before or after?',
  'Photos from the lake',
  'Looking for somebody at my pace',
]

/** Titles of further topics. Only forums have them, so that their lists have a second page. */
const furtherTitles = [
  'Early birds',
  'Rain',
  'The first ten kilometres',
  'Songs that help &amp; songs that don’t',
  'Blisters',
]

const texts = [
  '<p>Welcome! Be kind, stay on the topic, and say what <em>you</em> have tried.</p><p>More on <a href="https://example.com/rules">example.com</a>.</p>',
  'I would say yes. It took me two weeks to get used to it, and now I can’t imagine going without.',
  'Count me in &lt;3',
  'Three things that helped me:<ul><li>a fixed hour</li><li>the shoes beside the door</li><li>someone who waits for me</li></ul>It sounds like little, yet since March I have missed two mornings only, and both times because of a storm.',
  'Thank you, all of you.',
]

/**
 * The id of a topic begins with the id of its group or forum, and that of a post with the id of its topic. So each can be
 * found by its id alone.
 */
const makeChildId = (parent: number, n: number) => parent * 1000 + n
const getParentId = (id: unknown) => Math.floor(Number(id) / 1000)

const makeSampleTopic = (parent: number, title: string, i: number): SiteTopic => {
  const id = makeChildId(parent, i + 1)
  const count = i === 3 ? 23 : 1 + ((i * 3) % 8)
  return {
    id,
    parent,
    title,
    views: 12 + i * 31,
    isSticky: i === 0,
    watchedBy: new Set(i === 2 ? [1] : []),
    posts: Array.from({ length: count }, (_, n) => ({
      id: makeChildId(id, n + 1),
      topic: id,
      by: ((i + n * 3) % 13) + 1,
      body: texts[(i + n) % texts.length]!,
      time: daysAgo(i * 2 + (count - n) / 4),
      ...((i + n) % 6 === 5 && { photo: `/picture/topic-${id}-${n}.svg` }),
      ...(i === 5 && !n && { photos: [0, 1].map(photo => `/picture/lake-${id}-${photo}.svg`) }),
    })),
  }
}

function createTopicStore(titles: string[]) {
  const parents = new Map<number, SiteTopic[]>()
  let last = 100
  const topicsOf = (parentId: unknown): SiteTopic[] => {
    const id = Number(parentId)
    // Groups and forums that members create have no topics at first.
    if (!parents.has(id)) parents.set(id, isNew(id) ? [] : titles.map((title, i) => makeSampleTopic(id, title, i)))
    return parents.get(id)!
  }
  const findTopic = (id: unknown) => topicsOf(getParentId(id)).find(topic => topic.id === Number(id))
  return {
    topicsOf,
    findTopic,
    findPost: (id: unknown) => findTopic(getParentId(id))?.posts.find(post => post.id === Number(id)),
    /** Returns an id for a new topic in a group or forum, or for a new post in a topic. */
    newId: (parent: number) => makeChildId(parent, ++last),
  }
}

const topicBoardsOf = perSite(() => new Map<string, ReturnType<typeof createTopicStore>>())

/** Returns the discussions of all groups if `parentType` is "group", those of all forums if it's "forum", and so on. */
export function topicBoardOf(site: Site, parentType: string) {
  const boards = topicBoardsOf(site)
  if (!boards.has(parentType))
    boards.set(parentType, createTopicStore(parentType === 'forum' ? [...titles, ...furtherTitles] : titles))
  return boards.get(parentType)!
}
