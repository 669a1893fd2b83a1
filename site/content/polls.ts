import type { Site } from '../site.ts'
import { daysAgo } from './days.ts'
import { type SiteMember, toPerson } from './members.ts'
import { perSite } from './per-site.ts'
import { serializeReactions } from './reactions.ts'

export interface SitePoll {
  id: number
  /** The owner's id. */
  by: number
  title: string
  description: string
  /** The possible answers, each with the ids of the members who have chosen it. */
  answers: { id: number; title: string; votes: Set<number> }[]
  time: number
  views: number
  isClosed: boolean
  isPrivate: boolean
  auth: { view: string; comment: string }
}

type Sketch = [by: number, title: string, answers: string[], more?: Partial<SitePoll>]

const sketches: Sketch[] = [
  [
    2,
    'When do you plan your week?',
    ['On Sunday evening', 'On Monday morning', 'Day by day', 'I don’t &lt;3 plans'],
    {
      description:
        '<p>I have tried <em>all</em> of them, and none for longer than a month. What has worked for you, and for how long?</p><p>There is more at <a href="https://example.com/week">example.com</a>.</p>',
    },
  ],
  [1, 'Tea or coffee before a run?', ['Tea', 'Coffee', 'Neither']],
  [1, 'Where shall we meet in May?', ['Lisbon', 'Porto'], { isClosed: true }],
  [
    6,
    'What keeps you going in the third week, when nothing is new any more and the goal is still a long way off?',
    [
      'A friend who waits for me at the corner, whatever the weather and however late it became the night before',
      'The calendar',
      'Music',
      'Cake',
      'Being asked about it',
      'Habit',
      'Fear',
      'No idea',
    ],
  ],
  [3, 'How many books this year?', ['One', 'Twelve', 'More'], { isClosed: true }],
  [4, 'Only for friends', ['Yes', 'No'], { isPrivate: true }],
]

const questions = ['Early or late?', 'Alone or together?', 'Paper &amp; pen or the phone?', 'One goal or several?']

export const makePoll = (site: Site, poll: Partial<SitePoll>): SitePoll => ({
  id: site.newId(),
  by: 1,
  title: '',
  description: '',
  answers: [],
  time: daysAgo(0),
  views: 0,
  isClosed: false,
  isPrivate: false,
  auth: { view: 'everyone', comment: 'everyone' },
  ...poll,
})

/** All polls of a site, newest first. */
export const pollsOf = perSite(site => {
  const earlier = Array.from({ length: 17 }, (_, i): Sketch => [
    1 + ((i * 3) % 14),
    questions[i % questions.length]!,
    ['The first', 'The second', 'It depends'],
  ])
  return [...sketches, ...earlier].map(([by, title, answers, more], i) => {
    const id = 801 + i
    const voters = site.members.filter(({ iUserId }) => iUserId > 1 && (iUserId * 7 + i) % 5)
    // The sample member has voted in every third poll.
    if (i % 3 === 2) voters.push(site.members[0]!)
    return makePoll(site, {
      id,
      by,
      title,
      answers: answers.map((title, answer) => ({
        id: id * 10 + answer,
        title,
        votes: new Set(
          voters
            .map(({ iUserId }) => iUserId)
            .filter(voter => Math.floor(((voter * 5) % 11) / 3) % answers.length === answer),
        ),
      })),
      time: daysAgo(i * 2 + 0.1),
      views: 40 + ((i * 37) % 100),
      ...more,
    })
  })
})

export function serializePoll(site: Site, poll: SitePoll, { iUserId: me }: SiteMember) {
  const { id, answers } = poll
  const voters = answers.flatMap(({ votes }) => [...votes])
  const isVoted = voters.includes(me)
  return {
    iPollId: id,
    sTitle: poll.title,
    sDescription: poll.description,
    user: toPerson(site.member(poll.by)!),
    iTotalVote: voters.length,
    iTotalView: poll.views,
    iTimeStamp: poll.time,
    bIsClosed: poll.isClosed,
    bCanVote: !isVoted,
    bIsVoted: isVoted,
    aOptions: answers.map(({ id, title, votes }) => ({
      iOptionId: id,
      sOptionTitle: title,
      iTotalVote: votes.size,
      iPercent: Math.round((votes.size / voters.length) * 100) || 0,
      bViewerVoted: votes.has(me),
    })),
    aVoters: voters.slice(0, 12).map(voter => toPerson(site.member(voter)!)),
    bCanView: !poll.isPrivate,
    ...serializeReactions(site, id, 'poll'),
  }
}
