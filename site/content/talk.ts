import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'
import { makeTeam, type SiteTeam, teamsOf } from './teams.ts'

export interface SiteMessage {
  id: number
  /** The author's id. */
  by: number
  /** HTML. */
  body: string
  time: number
}

export interface SiteThread {
  id: number
  type: 'goal' | 'goal_team' | 'user' | 'goal_series'
  /** HTML, like all titles. */
  title: string
  photo: string
  /** The ids of the participants. The thread of a team shares the team's list of members. */
  members: number[]
  messages: SiteMessage[]
  /** The id of the last message that each member has seen. */
  seen: Map<number, number>
}

type Sketch = [by: number, days: number, body: string]

const emojiTag = (sign: string) => `<img class="emojioneemoji" src="/picture/emoji-${sign}.svg">`

const early: Sketch[] = [
  'Who has a spade?',
  'I have two, and a fork.',
  'The school says we may use the tap by the gym.',
  'Then we need forty metres of hose, or a lot of patience with watering cans. I looked at prices: the cheap ones last a summer, the better ones cost twice as much and last ten years.',
  'The better one.',
  'Done. It comes on Thursday.',
  'Seeds are here. Beans, peas, pumpkins, and something whose name I can’t read.',
  'Surprise!',
].flatMap((body, i, all) => [0, 1].map((n): Sketch => [[3, 1, 5, 2][(i + n) % 4]!, 40 - i - n * all.length, body]))

const sketches: [number, SiteThread['type'], string, string, Sketch[]][] = [
  [
    901,
    'goal_team',
    'School garden',
    '/picture/team-1.svg',
    [
      ...early.sort(([, a], [, b]) => b - a),
      [
        2,
        1.2,
        'I ran the loop by the lake on Sunday. Flat all the way, and in the shade until ten.<br /><img src="/picture/lake.svg" />',
      ],
      [1, 1.1, 'Oh, that’s lovely. How long is it?'],
      [2, 0.13, 'Eleven kilometres with the bridge.'],
      [3, 0.09, 'Count me in. I’m slow, but I bring the coffee ☕'],
      [1, 0.004, 'Deal 😄 Saturday at eight, by the boathouse?'],
    ],
  ],
  [902, 'goal_team', 'Early birds &amp; night owls', '', []],
  [
    907,
    'goal',
    'Run a half marathon',
    '/picture/goal-7.svg',
    [
      [4, 3, 'How do you keep going when it rains?'],
      [1, 2.5, 'I don’t look out of the window &lt;3 <a href="https://example.com/rain">Like this</a>'],
      [4, 0.3, 'I’ll try that tomorrow.'],
    ],
  ],
  [920, 'user', 'Ana Prado', '/picture/member-2.svg', [[2, 5, 'Thank you for last week!']]],
  [
    921,
    'user',
    'Wilhelmina Featherstonehaugh-Montgomery of the Northern Valleys',
    '',
    [
      [
        11,
        8,
        'I wanted to ask you about the plan that you have adopted in spring, because my sister and I are thinking about doing it together in the new year.',
      ],
    ],
  ],
  [
    51,
    'goal_series',
    'How was your week?',
    '',
    [
      [5, 14, `Four beds dug. My back knows each of them. ${emojiTag('😅')}`],
      [1, 13, 'The compost has begun to smell like earth. That’s a good sign, I read.'],
      [2, 7, 'I was away, sorry.'],
      [1, 6, `No frost any more ${emojiTag('🌱')}${emojiTag('🌱')}`],
    ],
  ],
  [52, 'goal_series', 'What stands in your way?', '', []],
]

export const toThreadId = (teamId: number): number => 900 + teamId

/** The discussion threads of members and teams. Newer messages of a thread have higher ids. */
export const talkOf = perSite(site => {
  let id = 2000
  const findTeam = (threadId: number) => teamsOf(site).find(({ id }) => toThreadId(id) === threadId)
  const threads = sketches.map(([threadId, type, title, photo, messages]): SiteThread => ({
    id: threadId,
    type,
    title,
    photo,
    members: findTeam(threadId)?.members ?? [1, ...messages.map(([by]) => by)],
    messages: messages.map(([by, days, body]) => ({ id: ++id, by, body, time: daysAgo(days) })),
    seen: new Map(),
  }))
  for (const { id, messages, seen } of threads) if (id !== 907 && id !== 51) seen.set(1, messages.at(-1)?.id ?? 0)
  return {
    threads,
    /** Adds a team, and the thread that each team has from the start. */
    addTeam(made: Partial<SiteTeam>): SiteTeam {
      const team = makeTeam(site.newId(), made)
      teamsOf(site).unshift(team)
      const { title, photo, members } = team
      threads.push({ id: toThreadId(team.id), type: 'goal_team', title, photo, members, messages: [], seen: new Map() })
      return team
    },
    find: (id: unknown) => threads.find(thread => thread.id === Number(id)),
    /** Returns the message with this id, and its thread. */
    findMessage(id: unknown) {
      for (const thread of threads) {
        const message = thread.messages.find(message => message.id === Number(id))
        if (message) return { thread, message }
      }
    },
  }
})

export const emoticons = ['😋😂😍😅😎🤔😴🥳', '🐹🐶🦊🦉🌱🌻🌳🌧', '🍕🍎🥕🍓🍞🍵🍫🍉'].flatMap((signs, category_id) =>
  [...signs].map(sign => ({ image: `/picture/emoji-${sign}.svg`, title: sign, category_id })),
)
