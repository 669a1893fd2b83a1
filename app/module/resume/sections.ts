import { isSet, readList, readText } from '@/global/request/values'
import { type English, t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import { formatMonth } from '@/global/text/dates'
import { dropBlankMarkup } from '@/global/text/edited'
import { escapeHTML, plainText, prepareUrl, toMarkup } from '@/global/text/markup'
import { type ResumeFields, Resume } from './resume'

/**
 * How much of a section is shown:
 * - `digest`: the first entries, on the page of somebody's resume.
 * - `full`: all entries in detail, on the section's own page.
 * - `own`: all entries in short, on the page of the member's own resume.
 */
export type Mode = 'digest' | 'full' | 'own'

/** A line of text. Each of its pieces may be a link. */
export interface Line {
  label?: English
  pieces: { text: string; url?: string }[]
  separator: string
}

interface Paragraph {
  label?: English
  html: unknown
  /** How many characters are shown at first. */
  limit?: number
  /** The address of the page with the whole text. Without it, the rest of the text opens in place. */
  url?: string
}

/** An entry of a resume, as `EntryRow` draws it. Empty parts are left out. */
export interface ResumeEntry {
  picture?: { src: string; url?: string }
  title?: Line
  lines?: Line[]
  paragraphs?: Paragraph[]
  /** Markup in small print below the paragraphs. */
  foot?: string
  photos?: unknown
}

export interface ResumeSection {
  title: English
  /** The resume's field with the list of entries. A list of fields means that these make up a single entry. */
  from: string | string[]
  /** What a request for the section's page sends as `fields`. "listing" stands for the top of the resume. */
  fields: string
  /** The section's name in the resume's `aPermissions`. */
  permission: string
  /**
   * Converts an entry for `EntryRow`. In the mode `digest`, both flags are false. Only skills lack this function, because
   * `SkillRow` draws them.
   */
  toEntry?: (entry: ResumeFields, flags: { isOwn: boolean; isFull: boolean }) => ResumeEntry
  /** The text of the link to the section's own page, if it isn't "View All Information". */
  more?: English
}

interface Link {
  text: unknown
  url?: string
}
const isLink = (piece: unknown): piece is Link => piece !== null && typeof piece === 'object' && 'text' in piece

/** Joins texts and links to a line. The texts may contain markup, which is removed. Empty ones are left out. */
const toLine = (...pieces: unknown[]): Line => ({
  pieces: pieces
    .map(piece => (isLink(piece) ? piece : { text: piece }))
    .map(({ text, url }: Link) => ({ text: plainText(text), url }))
    .filter(({ text }) => text),
  separator: ' | ',
})
/** Makes a link of a web address. That's plain text, but a line takes HTML, so it's escaped. */
const toLink = (address: unknown): Link => ({ text: escapeHTML(address), url: prepareUrl(address) })
const toLabelledLine = (label: English, text: unknown): Line => ({ ...toLine(text), label })
const toPeopleLine = (label: English, list: unknown): Line => ({
  ...toLine(...readList(list).map(({ id, title }) => ({ text: title, url: isSet(id) ? toAddress('user', id) : '' }))),
  label,
  separator: ', ',
})
/** Leaves out empty texts, and the years that the site sends as 0, because they're unknown. */
const joinNonEmpty = (separator: string, ...texts: unknown[]) => texts.map(readText).filter(isSet).join(separator)

const getDetails = ({ sDescription, aPhotos }: ResumeFields): ResumeEntry => ({
  paragraphs: [{ html: sDescription, limit: 180 }],
  photos: aPhotos,
})

/** All sections, in the order in which a resume shows them. The key is the last part of the address of its page. */
export const sections: Record<string, ResumeSection> = {
  summary: {
    title: 'Summary',
    from: ['sSummary'],
    fields: 'listing',
    permission: 'summary',
    toEntry: ({ sSummary, iResumeId }, { isOwn, isFull }) => ({
      paragraphs: [
        isOwn || isFull
          ? { html: sSummary }
          : { html: sSummary, limit: 180, url: toAddress('vtresume_resume', iResumeId, 'summary') },
      ],
    }),
  },
  experience: {
    title: 'Experience',
    from: 'aExperiences',
    fields: 'listing,experiences',
    permission: 'experience',
    toEntry(entry, { isOwn, isFull }) {
      const { iBusinessId, sCompany } = entry
      const src = readText(entry.sCompanyPhoto)
      const url = isSet(iBusinessId) && !isOwn ? toAddress('vtbusinesspages_business', iBusinessId) : undefined
      return {
        picture: src ? { src, url } : undefined,
        title: toLine(entry.sTitle),
        lines: [toLine({ text: sCompany, url }), ...(isOwn ? [] : [toLine(entry.sLocation), toLine(entry.sPeriod)])],
        ...(isFull && getDetails(entry)),
      }
    },
  },
  skills: {
    title: 'Skills',
    from: 'aSkills',
    fields: 'listing,skills',
    permission: 'skill',
    more: 'View All Skills',
  },
  education: {
    title: 'Education',
    from: 'aEducation',
    fields: 'listing,education',
    permission: 'education',
    toEntry(entry, { isOwn, isFull }) {
      const years = joinNonEmpty(' - ', entry.iAttendFrom, entry.iAttendTo)
      const degree = entry.sDegree === 'Unknown' ? '' : entry.sDegree
      return {
        title: toLine(entry.sTitle),
        lines: [toLine(entry.sStudyField), ...(isOwn ? [] : [toLine(years, degree)])],
        ...(isFull && {
          // Plain texts, unlike the descriptions in other sections.
          paragraphs: [
            { label: 'Activities and Societies', html: toMarkup(entry.sActivity) },
            { label: 'Description', html: toMarkup(entry.sDescription) },
          ],
          photos: entry.aPhotos,
        }),
      }
    },
  },
  publications: {
    title: 'Publications',
    from: 'aPublication',
    fields: 'listing,publication',
    permission: 'publication',
    toEntry(entry, { isOwn, isFull }) {
      const { sUrl, iTimeStamp } = entry
      const date = isSet(iTimeStamp) && formatMonth(iTimeStamp)
      return {
        title: toLine(entry.sTitle),
        lines: isOwn
          ? [toLine(entry.sPublisher, toLink(sUrl))]
          : [toLine(toLink(sUrl), date), toPeopleLine('Authors', entry.aAuthors)],
        ...(isFull && getDetails(entry)),
      }
    },
  },
  languages: {
    title: 'Languages',
    from: 'aLanguages',
    fields: 'listing,languages',
    permission: 'language',
    toEntry: ({ sTitle, sProficiency }, { isOwn }) => ({
      title: toLine(sTitle),
      lines: [toLine(!isOwn && sProficiency)],
    }),
  },
  certifications: {
    title: 'Certifications',
    from: 'aCertifications',
    fields: 'listing,certifications',
    permission: 'certification',
    toEntry(entry, { isOwn, isFull }) {
      const { sUrl, sPeriod } = entry
      // Without an end, the period is a text such as "Jan 2020 - Present".
      const noExpiryNote = readText(sPeriod).includes('Present') && `(${t('This certificate does not expire')})`
      return {
        title: toLine(entry.sTitle),
        lines: [
          toLine(entry.sAuthority, entry.sLicense),
          ...(isOwn ? [] : [toLine(toLink(sUrl), sPeriod), toLine(noExpiryNote)]),
        ],
        ...(isFull && getDetails(entry)),
      }
    },
  },
  awards: {
    title: 'Honors & Awards',
    from: 'aAwards',
    fields: 'listing,awards',
    permission: 'honor_award',
    toEntry(entry, { isOwn, isFull }) {
      const { sOccupation, sPosition } = entry
      // Plain text, but a line takes HTML.
      const date = escapeHTML(joinNonEmpty(' ', entry.sDateMonth, entry.sDateYear))
      const title = toLine(entry.sTitle)
      if (isOwn) return { title, lines: [toLine(sOccupation)] }
      if (isFull) return { title, lines: [toLine(sOccupation), toLine(sPosition, date)], ...getDetails(entry) }
      return { title, lines: [toLine(sPosition, sOccupation), toLine(date)] }
    },
  },
  courses: {
    title: 'Courses',
    from: 'aAssociates',
    fields: 'listing,courses',
    permission: 'course',
    // The courses are grouped, for example by the school that they belong to.
    toEntry: ({ sAssociate, aCourses }) => ({
      title: toLine(sAssociate),
      lines: readList(aCourses).map(({ sTitle, sNumber }) => toLine(sTitle, sNumber)),
    }),
  },
  projects: {
    title: 'Projects',
    from: 'aProjects',
    fields: 'listing,projects',
    permission: 'project',
    toEntry: (entry, { isOwn, isFull }) => ({
      title: toLine(entry.sTitle),
      lines: [
        toLine(entry.sOccupation),
        ...(isOwn ? [] : [toLine(toLink(entry.sUrl), entry.sPeriod)]),
        ...(isFull ? [toPeopleLine('Members', entry.aMembers)] : []),
      ],
      ...(isFull && getDetails(entry)),
    }),
  },
  information: {
    title: 'Contact Information',
    from: ['sEmail', 'sAddress', 'sPhone'],
    fields: 'listing,contact_info',
    permission: 'contact',
    toEntry: (resume, { isFull }) => ({
      lines: [
        toLabelledLine('Email', resume.sEmail),
        toLabelledLine('Address', resume.sAddress),
        toLabelledLine('Phone', resume.sPhone),
        ...(isFull
          ? [
              toLabelledLine('Date of Birth', resume.sBirthday),
              toLabelledLine('Gender', resume.sGender),
              toLabelledLine('Marital Status', resume.sMaritalStatus),
              toLabelledLine('Nationality', resume.sNationality),
            ]
          : []),
      ],
    }),
  },
  recommendations: {
    title: 'Recommendations',
    from: 'aRecommendations',
    fields: 'listing,recommendations',
    permission: 'recommendation',
    toEntry({ oGiver, sContent, sGivenDate, sRelation }, { isOwn }) {
      // The site describes the person who gave the recommendation either as a member or as a resume.
      const giver = Resume.from(oGiver)
      const url = giver.getUrl()
      return {
        picture: { src: giver.getImageSrc(), url },
        title: toLine({ text: giver.getTitle(), url }),
        lines: [toLine(giver.getJobText())],
        paragraphs: [{ html: sContent, limit: 150 }],
        foot: isOwn ? '' : joinNonEmpty(' · ', sGivenDate, sRelation),
      }
    },
  },
}

/** The section's entries, or none if the signed-in member isn't allowed to see this section. */
export function getVisibleEntries({ from, permission }: ResumeSection, resume: Resume, mode: Mode): ResumeFields[] {
  const sitePermission = resume.aPermissions ? resume.aPermissions[permission] : undefined
  const isAllowed = {
    own: true,
    digest: isSet(sitePermission),
    // For a section's own page, the site may send no permissions. Then everything is shown.
    full: resume.isOwner() || isSet(sitePermission ?? true),
  }
  if (!isAllowed[mode]) return []
  const fields = resume as ResumeFields
  if (typeof from === 'string') return readList(fields[from])
  // The section has no list of entries, so the resume itself is the entry.
  const hasText = from.some(field => isSet(dropBlankMarkup(fields[field])))
  return hasText ? [fields] : []
}
