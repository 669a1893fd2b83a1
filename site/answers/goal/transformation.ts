import { chaptersOf, OPEN_CHAPTERS, type SiteChapter } from '../../content/chapters.ts'
import { addJournalEntry, journalOf } from '../../content/journal.ts'
import { ensureMarkup, getPage, refuse, requireItem, type SitePart } from '../../site.ts'

const serializeChapter = ({ id, number, title, teaser }: SiteChapter) => ({
  id,
  iId: id,
  active: number < OPEN_CHAPTERS,
  sTitle: title,
  sPhotoUrl: `/picture/chapter-${id}.svg`,
  isIntroduction: !number,
  iChapter: number,
  iWeek: number,
  sBody: teaser,
})

/** The weekly course. The member's answers to its questions are entries in their journal. */
const transformation: SitePart = site => {
  const chapters = chaptersOf(site)
  const journal = journalOf(site)
  const findJournalEntry = (id: unknown) => journal.find(entry => entry.id === Number(id))
  const withQuestion = requireItem(({ iSequestionId }) => chapters.find(({ id }) => id === Number(iSequestionId)))

  return {
    requests: {
      'goal/transformationFetch': ({ data }) => getPage(chapters, data.iPage, data.iLimit).map(serializeChapter),
      'goal/transformationDetail': requireItem(({ iInsightId }) =>
        chapters.find(({ id, number }) => id === Number(iInsightId) && number < OPEN_CHAPTERS),
      )(chapter => ({
        id: chapter.id,
        title: chapter.title,
        photo: `/picture/chapter-${chapter.id}.svg`,
        isIntroduction: !chapter.number,
        iChapter: chapter.number,
        iWeek: chapter.number,
        body: chapter.body,
        question: chapter.question,
        anwser: findJournalEntry(chapter.entry)?.description,
        selfExaminationId: chapter.id,
        iJournalId: findJournalEntry(chapter.entry)?.id,
        lastChannel: chapters.slice(chapter.number + 1, chapter.number + 5).map(serializeChapter),
      })),
      'goal/transformationItemEdit': withQuestion(({ id, question }, { data }) => ({
        title: findJournalEntry(data.iJournalId)?.title ?? question,
        description: findJournalEntry(data.iJournalId)?.description,
        iJournalId: findJournalEntry(data.iJournalId)?.id,
        iSequestionId: id,
      })),
      'goal/transformationEdit': withQuestion((chapter, { data: { iJournalId, sTitle, sDescription } }) => {
        if (!sDescription) return refuse('Please write something.')
        const answer = { title: sTitle, description: ensureMarkup(sDescription) }
        const entry = findJournalEntry(iJournalId)
        if (entry) Object.assign(entry, answer)
        else chapter.entry = addJournalEntry(site, { type: 'self_examination', ...answer }).id
      }),
    },
  }
}

export default transformation
