import type { Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'

export interface SitePost {
  id: number
  by: number
  body: string
  time: number
  photo?: string
}

export interface SiteTopic {
  id: number
  /** The group, forum and so on that it belongs to. */
  parent: number
  title: string
  views: number
  isSticky: boolean
  isWatched: boolean
  /** The first one opened it. */
  posts: SitePost[]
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

const texts = [
  '<p>Welcome! Be kind, stay on the topic, and say what <em>you</em> have tried.</p><p>More on <a href="https://example.com/rules">example.com</a>.</p>',
  'I would say yes. It took me two weeks to get used to it, and now I can’t imagine going without.',
  'Count me in &lt;3',
  'Three things that helped me:<ul><li>a fixed hour</li><li>the shoes beside the door</li><li>someone who waits for me</li></ul>It sounds like little, yet since March I have missed two mornings only, and both times because of a storm.',
  'Thank you, all of you.',
]

const makeTopic = (parent: number, i: number): SiteTopic => {
  const id = parent * 100 + i + 1
  const count = i === 3 ? 23 : 1 + ((i * 3) % 8)
  return {
    id,
    parent,
    title: titles[i]!,
    views: 12 + i * 31,
    isSticky: i === 0,
    isWatched: i === 2,
    posts: Array.from({ length: count }, (_, n) => ({
      id: id * 100 + n + 1,
      by: ((i + n * 3) % 13) + 1,
      body: texts[(i + n) % texts.length]!,
      time: daysAgo(i * 2 + (count - n) / 4),
      ...((i + n) % 6 === 5 && { photo: `/picture/topic-${id}-${n}.svg` }),
    })),
  }
}

function makeBoard() {
  const topics: SiteTopic[] = []
  const opened = new Set<number>()
  // Whatever was there when the site started has some from the first look on.
  const open = (parent: number) => {
    if (opened.has(parent) || parent > 10_000) return
    opened.add(parent)
    topics.push(...titles.map((_, i) => makeTopic(parent, i)))
  }
  const findTopic = (id: number) => topics.find(topic => topic.id === id)
  const findWithPost = (id: number) => topics.find(({ posts }) => posts.some(post => post.id === id))
  return {
    topics,
    topicsOf(parent: unknown): SiteTopic[] {
      open(Number(parent))
      return topics.filter(topic => topic.parent === Number(parent))
    },
    topic(id: unknown): SiteTopic | undefined {
      if (!findTopic(Number(id))) open(Math.floor(Number(id) / 100))
      return findTopic(Number(id))
    },
    withPost(id: unknown): SiteTopic | undefined {
      if (!findWithPost(Number(id))) open(Math.floor(Number(id) / 10_000))
      return findWithPost(Number(id))
    },
  }
}

const boardsOf = perSite(() => new Map<string, ReturnType<typeof makeBoard>>())

/** The discussions of all groups ("group"), all forums ("forum") and so on. */
export function boardOf(site: Site, name: string) {
  const boards = boardsOf(site)
  if (!boards.has(name)) boards.set(name, makeBoard())
  return boards.get(name)!
}
