import { daysAgo } from './days.ts'
import type { Site } from '../site.ts'
import { perSite } from './per-site.ts'

export interface SiteMail {
  iMessageId: number
  /** The author's id. */
  by: number
  /** HTML. */
  sBody: string
  iTimeStamp: number
  aAttachments?: Record<string, unknown>
}

export interface SiteConversation {
  id: number
  title: string
  /** The ids of all participants. */
  members: number[]
  messages: SiteMail[]
  /** Whether each participant has read the conversation. Those who aren't listed have deleted it. */
  isRead: Map<number, boolean>
  canReply: boolean
}

type Sketch = [by: number, days: number, text: string, attachment?: Record<string, unknown>]

const plan = {
  sType: 'core_link',
  sTitle: 'Twelve weeks to your first half marathon',
  sDescription: 'Three runs a week, one of them slow. With a table to print &amp; pin on the door.',
  sUrl: '/picture/plan.svg',
  sLink_Url: 'https://example.com/plan',
}
const lake = { sType: 'album_photo', iId: 880, sTitle: 'The lake at six', sUrl: '/picture/lake.svg' }
const clip = {
  sType: 'vtvideo',
  iId: 702,
  sTitle: 'How to breathe on a hill',
  sDescription: 'Five minutes with a coach.',
  sUrl: '/picture/video.svg',
}
const song = { sType: 'music_playlist_song', iId: 14, sTitle: 'Slow morning &amp; strong coffee' }

const talks: [title: string, others: number[], messages: Sketch[], more?: Partial<SiteConversation>][] = [
  [
    'Saturday by the lake',
    [2, 3, 5],
    [
      [
        1,
        4,
        'Who comes along on Saturday? I thought of the loop by the lake, eleven kilometres with the bridge.',
        lake,
      ],
      [2, 3.8, 'I do! This is how I prepare:', plan],
      [3, 2.1, 'Count me in. I’m slow, but I bring the coffee &lt;3', song],
      [5, 0.02, 'Eight o’clock? And watch this before:', clip],
    ],
    { isRead: new Map([[1, false]]) },
  ],
  [
    'Your scarf',
    [2],
    [
      [2, 1.3, 'You left it at mine. Shall I bring it on Saturday?'],
      [
        1,
        1.2,
        'Yes, please. Thank you!<br />And the book, if you have finished it: <a href="https://example.com/book">this one</a>.',
      ],
      [2, 0.3, 'Both are in the bag by the door.'],
    ],
    { isRead: new Map([[1, false]]) },
  ],
  [
    'About the plan that we have talked about in spring &amp; what has become of it since',
    [11],
    [
      [
        11,
        5,
        'I wanted to ask you about it, because my sister and I are thinking about doing it together in the new year.',
      ],
    ],
  ],
  [
    'Welcome to Aimwell',
    [6],
    [[6, 40, 'Good to have you here. This is sent to all new members.']],
    { canReply: false },
  ],
  ['Notes to myself', [], [[1, 41, 'Buy string. Call the school about the tap.']]],
]

const subjects = ['The tap by the gym', 'Sunday', 'A question', 'Photos of the harbour', 'Bread &amp; soup', 'Tickets']
const earlier = Array.from({ length: 16 }, (_, i): (typeof talks)[number] => [
  subjects[i % subjects.length]!,
  [2 + ((i * 5) % 12)],
  [
    [
      2 + ((i * 5) % 12),
      45 + i * 6,
      'Have you thought about it? There is no hurry, but I would like to know until the weekend.',
    ],
  ],
])

/** The conversations of the current member, newest first. */
export const conversationsOf = (site: Site) =>
  allConversationsOf(site).filter(({ isRead }) => isRead.has(site.me.iUserId))

/** The conversations of all members, newest first. */
export const allConversationsOf = perSite(() => {
  let iMessageId = 3000
  return [...talks, ...earlier].map(([title, others, messages, more], i): SiteConversation => ({
    id: 61 + i,
    title,
    members: [1, ...others],
    messages: messages.map(([by, days, sBody, aAttachments]) => ({
      iMessageId: ++iMessageId,
      by,
      sBody,
      iTimeStamp: daysAgo(days),
      ...(aAttachments && { aAttachments }),
    })),
    canReply: true,
    ...more,
    isRead: new Map([...[1, ...others].map(member => [member, true] as const), ...(more?.isRead ?? [])]),
  }))
})
