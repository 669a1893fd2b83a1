import { beforeAll, expect, it } from 'vitest'
import { $viewer } from '@/global/session/viewer'
import { Resume } from './resume'
import { type ResumeEntry, getVisibleEntries, type Line, type Mode, sections } from './sections'

beforeAll(() => $viewer.set({ iUserId: 1 }))

const rows = [{ sTitle: 'One' }, { sTitle: 'Two' }]
const resumeFields = {
  user: { id: 2 },
  sSummary: 'I cook.',
  aExperiences: rows,
  aSkills: rows,
  aEducation: false,
  aPublication: [],
  aLanguages: null,
  sPhone: '+351',
}
const allowed = { summary: 1, experience: true, skill: '0', education: 1 }

it.each<[string, Mode, object, string]>([
  ['the sections that the site allows in a digest', 'digest', { aPermissions: allowed }, 'summary, experience'],
  ['nothing in a digest without permissions', 'digest', {}, ''],
  [
    'the same digest to the owner as to others',
    'digest',
    { aPermissions: allowed, user: { id: 1 } },
    'summary, experience',
  ],
  ['no page of a section that the site forbids', 'full', { aPermissions: allowed }, 'summary, experience, information'],
  [
    'all pages if the site sends no permissions',
    'full',
    { aPermissions: false },
    'summary, experience, skills, information',
  ],
  [
    'all pages to the owner',
    'full',
    { aPermissions: allowed, user: { id: '1' } },
    'summary, experience, skills, information',
  ],
  [
    'all sections on the page of the own resume',
    'own',
    { aPermissions: allowed },
    'summary, experience, skills, information',
  ],
  ['no summary that contains only tags', 'own', { sSummary: '<p><br></p>' }, 'experience, skills, information'],
])('shows %s', (_what, mode, fields, shown) => {
  const resume = Resume.from({ ...resumeFields, ...fields })
  const names = Object.keys(sections).filter(name => getVisibleEntries(sections[name]!, resume, mode).length)
  expect(names.join(', ')).toBe(shown)
})

/** Writes links as `[text](address)`. */
function writeLine({ label, pieces, separator }: Line) {
  const text = pieces.map(({ text, url }) => (url ? `[${text}](${url})` : text)).join(separator)
  return label && text ? `${label}: ${text}` : text
}

/** Returns everything that an entry shows, from top to bottom. */
function getTexts({ title, lines = [], paragraphs = [], foot }: ResumeEntry) {
  const titleText = title && writeLine(title)
  return [titleText, ...lines.map(writeLine), ...paragraphs.map(({ html }) => html), foot].filter(text => text)
}

const job = { sTitle: 'Cook', sCompany: 'Spoon &amp; Co', iBusinessId: '7', sPeriod: '2019', sDescription: 'Soup' }
const spoon = '[Spoon & Co](#/app/vtbusinesspages_business/7)'
const school = { sTitle: 'School', iAttendFrom: 0, iAttendTo: 2007, sDegree: 'Unknown', sActivity: 'a < b' }
const book = {
  sTitle: 'Soup',
  sPublisher: 'Press',
  sUrl: 'example.com',
  iTimeStamp: 1_583_020_800,
  aAuthors: [{ id: 2, title: 'Ana' }, { title: 'Mr Lopes' }],
}
const exam = { sTitle: 'Exam', sAuthority: '', sLicense: 'X1', sPeriod: '2020 - Present' }
const prize = { sTitle: 'Ladle', sPosition: 'Second', sOccupation: 'Cook', sDateMonth: 'May', sDateYear: 2022 }
const praise = {
  oGiver: { sModelType: 'vtresume_resume', iResumeId: 9, sName: 'Kofi', sTitle: 'Teacher', sCompany: 'Club' },
  sContent: 'Calm.',
  sRelation: 'A guest',
}

it.each<[string, Mode, object, string[]]>([
  ['experience', 'digest', job, ['Cook', spoon, '2019']],
  ['experience', 'own', job, ['Cook', 'Spoon & Co']],
  ['experience', 'full', job, ['Cook', spoon, '2019', 'Soup']],
  ['education', 'full', school, ['School', '2007', 'a &lt; b']],
  ['education', 'digest', { ...school, iAttendFrom: '2004', sDegree: 'BA' }, ['School', '2004 - 2007 | BA']],
  ['education', 'digest', { ...school, iAttendTo: '0' }, ['School']],
  [
    'publications',
    'digest',
    book,
    ['Soup', '[example.com](http://example.com) | Mar 2020', 'Authors: [Ana](#/app/user/2), Mr Lopes'],
  ],
  ['publications', 'digest', { sTitle: 'Soup', iTimeStamp: 'soon' }, ['Soup']],
  ['publications', 'own', book, ['Soup', 'Press | [example.com](http://example.com)']],
  ['certifications', 'digest', exam, ['Exam', 'X1', '2020 - Present', '(This certificate does not expire)']],
  ['awards', 'digest', prize, ['Ladle', 'Second | Cook', 'May 2022']],
  ['awards', 'full', prize, ['Ladle', 'Cook', 'Second | May 2022']],
  ['recommendations', 'own', praise, ['[Kofi](#/app/vtresume_resume/9)', 'Teacher at Club', 'Calm.']],
  ['recommendations', 'full', { ...praise, oGiver: null, sGivenDate: 'May 2' }, ['Calm.', 'May 2 · A guest']],
])('converts an entry of %s (%s)', (name, mode, entry, texts) => {
  const converted = sections[name]!.toEntry!(entry, { isOwn: mode === 'own', isFull: mode === 'full' })
  expect(getTexts(converted)).toEqual(texts)
})
