import type { Site } from '../site.ts'
import { perSite } from './per-site.ts'

export interface SiteSkill {
  id: number
  title: string
  /** How many people have endorsed the skill, besides the sample members in `endorsers`. */
  others: number
  endorsers: Set<number>
}

export interface SiteResume {
  id: number
  owner: number
  title: string
  company: string
  location: string
  industry: number
  skills: SiteSkill[]
  savedBy: Set<number>
  favouriteOf: Set<number>
  /** The names of the sections that other members can't see. */
  hidden: string[]
  /** The resume's sections, except for the skills, by the names of their fields in responses. */
  sections: Record<string, unknown>
}

export const industries = [
  { id: 1, title: 'Food &amp; Drink' },
  { id: 2, title: 'Health' },
  { id: 3, title: 'Education' },
  { id: 4, title: 'Crafts' },
]

const makePhotos = (scene: string, count: number) =>
  Array.from({ length: count }, (_, i) => ({ sPhotoUrl: `/picture/${scene}-resume-${i}.svg` }))

const summary =
  '<p>I have cooked for <b>nineteen years</b>, first for sailors and then for people who had booked. What I like best is a kitchen that is calm at eight in the evening, because somebody was thorough at three in the afternoon.</p><p>I plan menus with the seasons, teach apprentices and write down what works. More of that on <a href="https://example.com/ana">my page</a>.</p>'

/** The sections of a complete resume. */
const full = {
  sSummary: summary,
  aExperiences: [
    {
      sTitle: 'Head cook',
      sCompany: 'The Slow Spoon',
      sCompanyPhoto: '/picture/field-business-73.svg',
      iBusinessId: 73,
      sLocation: 'Porto, Portugal',
      sPeriod: 'Mar 2019 - Present',
      sDescription:
        'A kitchen of six, forty seats and a menu that changes every Thursday. We bake our own bread, waste next to nothing, and close on Mondays so that everybody has a day on which nothing burns. In the second year we opened for breakfast.',
      aPhotos: makePhotos('town', 4),
    },
    { sTitle: 'Ship’s cook', sCompany: 'MS Nordlys', sLocation: 'Bergen &amp; the coast', sPeriod: '2012 - 2019' },
    { sTitle: 'Kitchen help', sCompany: 'Cantina da Avó', sCompanyPhoto: '', iBusinessId: 0 },
  ],
  aEducation: [
    {
      sTitle: 'Escola de Hotelaria do Porto',
      sStudyField: 'Cooking &amp; pastry',
      iAttendFrom: 2004,
      iAttendTo: 2007,
      sDegree: 'Diploma',
      sActivity: 'Bread club, rowing',
      sDescription: 'The last year was spent in three kitchens.\nI burnt something in each of them.',
      aPhotos: makePhotos('wood', 2),
    },
    { sTitle: 'Evening school', sStudyField: 'Norwegian', iAttendFrom: 0, iAttendTo: 2013, sDegree: 'Unknown' },
    { sTitle: 'Liceu Carolina', iAttendFrom: 0, iAttendTo: 0, sDegree: 'Unknown' },
  ],
  aPublication: [
    {
      sTitle: 'Soup for forty',
      sPublisher: 'Harbour Press',
      sUrl: 'example.com/soup',
      iTimeStamp: 1_583_020_800,
      aAuthors: [{ id: 2, title: 'Ana Prado' }, { title: 'Old Mr Lopes' }, { id: 3, title: 'Marco Bellini' }],
      sDescription: 'Thirty recipes and the sums behind them.',
      aPhotos: makePhotos('field', 1),
    },
  ],
  aLanguages: [
    { sTitle: 'Portuguese', sProficiency: 'Native' },
    { sTitle: 'Norwegian', sProficiency: 'Good enough to argue' },
    { sTitle: 'English', sProficiency: '' },
  ],
  aCertifications: [
    {
      sTitle: 'Food safety, level 3',
      sAuthority: 'Câmara do Porto',
      sLicense: 'FS-2281',
      sUrl: 'https://example.com/food-safety',
      sPeriod: 'Jan 2020 - Present',
      aPhotos: makePhotos('sea', 1),
    },
    { sTitle: 'First aid', sAuthority: 'Red Cross', sPeriod: '2021 - 2023' },
  ],
  aAwards: [
    {
      sTitle: 'Golden Ladle',
      sOccupation: 'Head cook at The Slow Spoon',
      sPosition: 'Second place',
      sDateMonth: 'October',
      sDateYear: '2022',
    },
  ],
  aAssociates: [
    {
      sAssociate: 'Escola de Hotelaria do Porto',
      aCourses: [{ sTitle: 'Bread &amp; ferments', sNumber: 'B-12' }, { sTitle: 'Sums for cooks' }],
    },
  ],
  aProjects: [
    {
      sTitle: 'Sunday soup for neighbours',
      sOccupation: 'Head cook at The Slow Spoon',
      sUrl: 'https://example.com/sunday-soup',
      sPeriod: 'Since 2020',
      aMembers: [
        { id: 2, title: 'Ana Prado' },
        { id: 7, title: 'Kofi Mensah' },
      ],
      sDescription: 'Whoever comes eats. Whoever can, brings a carrot.',
    },
  ],
  sEmail: 'ana@example.com',
  sAddress: 'Rua do Almada 210, Porto',
  sPhone: '+351 220 000 073',
  sBirthday: 'May 4, 1986',
  sGender: 'Female',
  sMaritalStatus: '',
  sNationality: 'Portuguese',
  aRecommendations: [
    {
      oGiver: { sModelType: 'user', iUserId: 3, sTitle: 'Marco Bellini', sPhotoUrl: '/picture/member-3.svg' },
      sContent:
        'I have eaten at hers for ten years and never once had to send anything back. She also remembers what everybody at the table was worried about the last time, and asks how it went before she takes the order.',
      sGivenDate: 'June 3, 2023',
      sRelation: 'Marco worked with <a href="#/app/user/2">Ana Prado</a> at The Slow Spoon',
    },
    {
      oGiver: {
        sModelType: 'vtresume_resume',
        iResumeId: 1407,
        sName: 'Kofi Mensah',
        sTitle: 'Swimming teacher',
        sCompany: 'Accra Swim Club',
        sPhotoUrl: '/picture/member-7.svg',
      },
      sContent: 'Calm in every weather.',
      sGivenDate: 'March 12, 2022',
      sRelation: 'Kofi was a guest',
    },
  ],
}

const long =
  'Guide for Long-Distance Walks, Slow Travel and Everything Else that People of a Certain Patience Do on Foot'

type Sketch = [owner: number, title: string, company: string, location: string, industry: number, skills: string[]]

const sketches: Sketch[] = [
  [1, 'Bicycle mechanic', 'Two Wheels Workshop &amp; Café', 'Porto, Portugal', 4, ['Wheels', 'Patience']],
  [
    2,
    'Head cook',
    'The Slow Spoon',
    'Porto, Portugal',
    1,
    ['Menus &amp; seasons', 'Bread', 'Teaching apprentices', 'Norwegian coffee', 'Sums', 'Keeping calm at eight'],
  ],
  [3, 'Baker', 'Forno Bellini', 'Rome, Italy', 1, ['Sourdough']],
  [4, 'Physiotherapist', '', 'Pune, India', 2, ['Backs', 'Knees']],
  [5, 'Climbing coach', 'Upwall Climbing Hall', 'Porto, Portugal', 2, []],
  [6, 'Running coach', 'Nordlys Running School', 'Oslo, Norway', 2, ['Long runs']],
  [7, 'Swimming teacher', 'Accra Swim Club', 'Accra, Ghana', 3, ['Crawl', 'Courage']],
  [8, 'Coffee roaster', 'Kissaten Moon', 'Tokyo, Japan', 1, []],
  [9, 'Teacher', 'École de Patience', 'Paris, France', 3, ['Silence']],
  [10, '', '', '', 4, []],
  [11, long, 'The Northern Valleys Institute', 'Upper Featherstonehaugh, Northern Valleys', 3, [long]],
  [12, 'Carpenter', '', 'Haifa', 4, ['Stairs']],
  [13, 'Boxer', 'Ruiz Boxing', 'Madrid, Spain', 2, ['Left hand']],
]

/** The resumes of the sample members. The last member has none. */
export const resumesOf = perSite((site: Site): SiteResume[] =>
  sketches.map(([owner, title, company, location, industry, skills], i): SiteResume => ({
    id: 1401 + i,
    owner,
    title,
    company,
    location,
    industry,
    skills: skills.map((title, n) => ({
      id: site.newId(),
      title,
      others: i === 1 && !n ? 96 : 0,
      endorsers: new Set([5, 6, 3, 8, 4].slice(n)),
    })),
    savedBy: new Set(i % 4 === 2 ? [1] : []),
    favouriteOf: new Set(i % 5 === 1 ? [1] : []),
    hidden: i === 3 ? ['contact', 'education'] : [],
    sections:
      i === 1
        ? full
        : {
            sSummary: title && `${title}, and glad to be.`,
            aExperiences: company ? [{ sTitle: title, sCompany: company, sLocation: location }] : false,
            aEducation: i % 2 ? [{ sTitle: 'The school next door', sDegree: 'Unknown' }] : null,
            aLanguages: [{ sTitle: 'English', sProficiency: 'Good' }],
            sPhone: `+351 220 000 0${i + 10}`,
            sBirthday: 'March 1, 1990',
          },
  })),
)
