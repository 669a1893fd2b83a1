import type { Site } from '../site.ts'
import { dayFromNow, formatDay } from './days.ts'
import { forSampleMember, perMember } from './per-site.ts'

interface SiteEntry {
  id: number
  type: 'journal' | 'self_examination' | 'goal_personal_checkpoint'
  title: string
  /** HTML. */
  description: string
  creation_date: string
  /**
   * For an answer to a question of a Check Point: the id of the Check Point's own entry. The journal's list omits
   * answers.
   */
  within?: number
}

/** Questions that the site occasionally asks members in a notification. */
export const examinations = [
  'What would you do if you knew that you couldn’t fail?',
  'When did you last change your mind about something that matters, and what made you do so?',
].map((title, i) => ({ id: i + 1, title }))

const longText =
  'I went down to the river before work. Nobody was there but the heron, and <b>the light</b> came in flat over the water. I thought about the half marathon and about why I want it so much.<br /><br />It isn’t the medal. It’s that I said I would.'

const texts: [title: string, description: string][] = [
  ['The river in the morning', longText],
  ['Three good things', '<ul><li>Coffee with Ana</li><li>Rain on the roof</li><li>An early night</li></ul>'],
  ['Ten kilometres &lt;3', 'Without a break. I can’t quite believe it.'],
  ['', 'Too tired to find a title for today.'],
  [
    'A long conversation with Tomás about moving to the coast, and about what we’d both have to leave behind for it',
    'We made a list. It’s shorter than we thought.',
  ],
]

const makeSampleEntry = (id: number, i: number): SiteEntry => {
  const [title, description] = texts[i % texts.length]!
  return { id, type: 'journal', title, description, creation_date: formatDay(dayFromNow(-5 * i - 1)) }
}

/** A member's journal, newest first. */
export const journalOf = perMember(site => forSampleMember(site, makeSampleJournal()))

const makeSampleJournal = (): SiteEntry[] => [
  makeSampleEntry(502, 0),
  {
    ...makeSampleEntry(501, 1),
    type: 'goal_personal_checkpoint',
    title: '<b>Check Point</b>',
    description: '',
  },
  {
    ...makeSampleEntry(601, 1),
    title: 'What went well this week?',
    description: '<p>I ran 8 km in the rain.</p>',
    within: 501,
  },
  { ...makeSampleEntry(503, 2), type: 'self_examination', title: examinations[0]!.title },
  ...Array.from({ length: 24 }, (_, i) => makeSampleEntry(504 + i, i + 3)),
]

export const addJournalEntry = (site: Site, entry: Omit<SiteEntry, 'id' | 'creation_date'>): SiteEntry => {
  const written = { id: site.newId(), creation_date: formatDay(dayFromNow(0)), ...entry }
  journalOf(site).unshift(written)
  return written
}
