import { addJournalEntry, examinations, journalOf } from '../../content/journal.ts'
import { drop, ensureMarkup, getPage, requireItem, type SitePart, toMarkup } from '../../site.ts'

const journal: SitePart = site => {
  const entries = journalOf(site)
  const withEntry = requireItem(({ iEntryId, iJournalId = iEntryId }) =>
    entries.find(({ id }) => id === Number(iJournalId)),
  )

  return {
    requests: {
      'goal/journalFetch': ({ data }) =>
        getPage(
          entries.filter(({ within }) => !within),
          data.iPage,
          data.iLimit,
        ),
      'goal/journalFetchCheckpoint': withEntry(({ id }) => entries.filter(({ within }) => within === id)),
      'goal/journalGetQuestion': requireItem(({ iId }) => examinations.find(({ id }) => id === Number(iId)))(
        ({ title }) => ({
          title,
        }),
      ),
      'goal/journalItemEdit': withEntry(entry => ({ ...entry, is_self: entry.type === 'self_examination' })),
      'goal/journalAdd': ({ data: { sType: type, sTitle, sDescription } }) => {
        addJournalEntry(site, { type, title: toMarkup(sTitle), description: toMarkup(sDescription) })
      },
      'goal/journalEdit': withEntry((entry, { data: { sTitle, sDescription } }) => {
        Object.assign(entry, { title: toMarkup(sTitle), description: ensureMarkup(sDescription) })
      }),
      'goal/journalDelete': withEntry(entry => drop(entries, entry)),
    },
  }
}

export default journal
