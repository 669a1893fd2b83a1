import { daysAgo } from './days.ts'
import { perSite } from './per-site.ts'

interface SitePlace {
  address: string
  lat?: number
  long?: number
}

export interface SiteCompany {
  id: number
  owner: number
  title: string
  description: string
  industry: number
  status: string
  place?: SitePlace
  website: string
  size: [from: string, to: string]
  contact: { name: string; email: string; phone: string; fax: string }
  info: { header: string; content: string }[]
  logo: string
  cover: string
  view: string
  followers: Set<number>
}

export interface SiteJob {
  id: number
  company: number
  title: string
  description: string
  skills: string
  industry: number
  level: string
  type: string
  language: string
  education: string
  salary?: { from: string; to: string }
  currency: string
  place?: SitePlace
  status: string
  posted: number
  expires: number
  view: string
  comment: string
  tags: string
  savedBy: Set<number>
  /** The ids of the applicants, with the times at which they applied. */
  appliedBy: Map<number, number>
}

export interface SiteApplication {
  id: number
  /** The applicant's id. */
  by: number
  job: number
  time: number
  status: string
  video?: { iVideoId?: number; sVideoUrl?: string }
  answers: [label: string, value: string][]
  notes: { iNoteId: number; sContent: string; iTimestamp: number }[]
}

export const industries = [
  { id: 1, title: 'Health &amp; Care' },
  { id: 2, title: 'Food &amp; Drink' },
  { id: 3, title: 'Crafts' },
  { id: 4, title: 'Learning' },
  { id: 5, title: 'Travel' },
]
export const levels = [
  { id: 'entry', title: 'Entry Level' },
  { id: 'skilled', title: 'Skilled' },
  { id: 'lead', title: 'Team Lead' },
]

const porto = { address: 'Rua das Flores 48, Porto, Portugal', lat: 41.1456, long: -8.6109 }
const lagos = { address: '8600 Lagos, Portugal', lat: 37.1028, long: -8.673 }

type CompanySketch = [title: string, owner: number, industry: number, description: string, more?: Partial<SiteCompany>]

const companySketches: CompanySketch[] = [
  [
    'Northern Valley Hospital',
    4,
    1,
    '<p>Two hundred beds, eleven wards and a garden that the patients look after. We have been the hospital of five towns since 1931, and every second person who works here was also <b>born here</b>.</p><p>New colleagues walk along with somebody for six weeks before they are on their own.</p>',
    { info: [{ header: 'Rooms for staff', content: 'Twelve small flats behind the garden, for the first year.' }] },
  ],
  [
    'Two Wheels Workshop',
    1,
    3,
    'We mend what others throw away.<br />Bicycles mostly, a wheelchair now and then, once a carousel.',
    {
      info: [
        { header: 'Lunch', content: 'Somebody cooks. On Fridays it is <i>you</i>.' },
        {
          header: 'How we decide',
          content:
            'Everybody has one vote, the apprentices too. We meet on the first Monday of the month, and the meeting ends when the tea is cold, whatever is still open then.',
        },
      ],
    },
  ],
  ['The Slow Spoon', 2, 2, 'Soup, bread, and time.', { place: lagos }],
  [
    'Joana &amp; Daughters',
    1,
    2,
    'Jam from the trees of our street.',
    { status: 'pending', logo: '', place: undefined },
  ],
  [
    'The Society for Long-Distance Walking, Mountain Huts and Warm Socks of the Northern Valleys',
    11,
    5,
    '',
    { size: ['', ''], website: '', cover: '' },
  ],
]
const companyNames = [
  'Still Water Yoga',
  'Harbour School',
  'Paper Boat Press',
  'Upwall Climbing',
  'Green Roofs',
  'Oak & Ash',
]

/** The companies of a site, newest first. The sample member has two of them. */
export const companiesOf = perSite((): SiteCompany[] => {
  const others = Array.from({ length: 10 }, (_, i): CompanySketch => [
    companyNames[i % companyNames.length]! + (i < companyNames.length ? '' : ' II'),
    2 + ((i * 5) % 12),
    1 + (i % 5),
    'A small team with large windows.',
  ])
  return [...companySketches, ...others].map(([title, owner, industry, description, more], i) => ({
    id: 1101 + i,
    owner,
    title: title.replace(' & ', ' &amp; '),
    description,
    industry,
    status: 'published',
    place: porto,
    website: 'https://example.com/work',
    size: ['11', '50'],
    contact: { name: 'Ana Prado', email: 'work@example.com', phone: '+351 22 555 0148', fax: '' },
    info: [],
    logo: `/picture/${['town', 'wood', 'field', 'sea'][i % 4]}-company-${i}.svg`,
    cover: `/picture/town-cover-${i}.svg`,
    view: 'everyone',
    followers: new Set(i % 4 === 2 ? [1] : []),
    ...more,
  }))
})

type JobSketch = [title: string, company: number, level: string, skills: string, more?: Partial<SiteJob>]

const nights =
  '<p>You look after twenty-two people who would rather be at home, from nine in the evening to seven in the morning. Most of them sleep. Those who don’t are glad of somebody with time.</p><ul><li>Seven nights on, seven off</li><li>Two of you on each ward</li></ul>'

const jobSketches: JobSketch[] = [
  [
    'Night nurse',
    1101,
    'skilled',
    '<p>A nursing degree, and a calm voice at four in the morning.</p>',
    { description: nights },
  ],
  ['Bicycle mechanic', 1102, 'skilled', 'You have built a wheel before. <b>Two</b> are better.', { salary: undefined }],
  ['Apprentice with cold hands and a warm heart', 1102, 'entry', 'None yet.'],
  ['Somebody who answers the telephone', 1102, 'entry', 'Patience.', { status: 'draft', posted: 0 }],
  ['Painter for forty old frames', 1102, 'skilled', 'A steady hand.', { status: 'ended' }],
  ['Van driver', 1102, 'entry', 'A licence.', { status: 'expired', expires: daysAgo(9) }],
  ['Carousel engineer', 1102, 'lead', 'Horses.', { status: 'denied' }],
  ['School nurse', 1107, 'skilled', 'You know which stomach ache is one.', { place: lagos }],
  [
    'Head of soup &amp; person responsible for whatever else is warm on days on which it rains, which are most of them',
    1103,
    'lead',
    'Onions.',
    { expires: 0 },
  ],
]
const jobTitles = ['Gardener', 'Baker', 'Swimming teacher', 'Bookbinder', 'Ward assistant', 'Hut keeper']

/** The jobs of a site, newest first. */
export const jobsOf = perSite((site): SiteJob[] => {
  const others = Array.from({ length: 19 }, (_, i): JobSketch => [
    jobTitles[i % jobTitles.length]!,
    1105 + ((i * 3) % 11),
    ['entry', 'skilled', 'lead'][i % 3]!,
    'You like to begin early.',
    i % 7 === 3 ? { expires: daysAgo(2) } : {},
  ])
  return [...jobSketches, ...others].map(([title, company, level, skills, more], i) => ({
    id: 1201 + i,
    company,
    title,
    description: 'Four days a week, with people who say good morning.',
    skills,
    industry: companiesOf(site).find(({ id }) => id === company)!.industry,
    level,
    type: i % 3 ? 'full' : 'part',
    language: 'Portuguese &amp; English',
    education: 'school',
    salary: { from: String(1400 + (i % 5) * 150), to: String(1900 + (i % 5) * 200) },
    currency: 'EUR',
    place: porto,
    status: 'published',
    posted: daysAgo(i * 2 + 0.5),
    expires: daysAgo(-30 - i),
    view: 'everyone',
    comment: 'everyone',
    tags: 'porto, people',
    savedBy: new Set(i % 6 === 4 ? [1] : []),
    appliedBy: new Map(i % 8 === 7 ? [[1, daysAgo(i / 2)] as const] : []),
    ...more,
  }))
})

const letters = [
  'I have repaired the bicycles of my street since I was eleven. I would like to be paid for it.',
  'I am looking for a place where nobody minds that I whistle.',
  'My sister works for you and says that I should write.',
]

/** The applications to the sample member's companies, newest first. */
export const applicationsOf = perSite((site): SiteApplication[] =>
  Array.from({ length: 13 }, (_, i) => ({
    id: 1301 + i,
    by: 2 + i,
    job: 1202 + (i % 2),
    time: daysAgo(i * 1.5 + 0.3),
    status: ['pending', 'passed', 'pending', 'rejected'][i % 4]!,
    video: [{ iVideoId: 701 }, { sVideoUrl: 'https://example.com/hello' }, {}, undefined][i % 4],
    answers: [
      ['Why do you write to us?', letters[i % letters.length]!],
      ['When could you begin?', i % 2 ? 'Tomorrow' : 'On the <b>first of next month</b>'],
      ['E-mail', `<a href="mailto:${site.members[i + 1]!.sEmail}">${site.members[i + 1]!.sEmail}</a>`],
    ],
    notes: i
      ? []
      : [
          {
            iNoteId: 7,
            sContent: 'Came by on Tuesday &amp; stayed to help with the tandem.',
            iTimestamp: daysAgo(0.2),
          },
          {
            iNoteId: 8,
            sContent:
              'Asked good questions: who decides, who cooks, and what happens to those who can’t cook. Has worked with older people before. Would like Wednesdays off for the choir, which suits us, for nobody comes on Wednesdays.',
            iTimestamp: daysAgo(0.1),
          },
        ],
  })),
)
