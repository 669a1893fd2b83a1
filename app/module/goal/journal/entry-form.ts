import type { Field, FormSettings } from '@/global/base/form/form-settings'
import { isSet, readText } from '@/global/base/item/values'
import { t } from '@/global/language/language'
import { isBlank } from '@/global/text/edited'
import { hasMarkup, readWritten } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import EntryTitle from './entry-title.vue'

type Name = 'sTitle' | 'sDescription'

/** The text of an entry. */
export const getEntryText = (kind: string): Field<'sDescription'> => ({
  name: 'sDescription',
  label: 'Start writing',
  kind: 'markup',
  bare: true,
  start: '',
  // Fills the screen, and grows with the text.
  input: { style: { minHeight: 'max(40vh, 100vh - 210px)', fieldSizing: 'content' } },
  check: text => (hasMarkup(text) ? isBlank(text) : isEmpty(text)) && `Please enter ${kind} Description.`,
})

/** `kind` is what the messages call an entry. A title that can't be changed is drawn as one. */
const getEntryTitle = (kind: string, isLocked: boolean, isAnswer: boolean): Field<'sTitle'> => ({
  name: 'sTitle',
  label: 'Title',
  bare: true,
  start: '',
  ...(isLocked ? { kind: EntryTitle, input: { isAnswer } } : { kind: 'long', input: { rows: 2 } }),
  check: title => isEmpty(title) && `Please enter ${kind} Title.`,
})

export const getEntryFields = (isLocked = false, isAnswer = false): Field<Name>[] => [
  getEntryTitle('Entry', isLocked, isAnswer),
  getEntryText('Entry'),
]

/** For changing an entry; with `isTitleLocked` only its text. */
export const getEntrySettings = (iJournalId: string, isTitleLocked = false) =>
  ({
    load: {
      api: 'goal/journalItemEdit',
      data: { iJournalId },
      method: 'get',
      failText: t('Can not get data from server'),
    },
    data: { iJournalId },
    fill: ({ title, description }) => ({ sTitle: readWritten(title), sDescription: readText(description) }),
    fields: (_data, { title, is_self }) => [
      getEntryTitle('Journal', (isTitleLocked || isSet(is_self)) && !isEmpty(title), isSet(is_self)),
      getEntryText('Journal'),
    ],
    api: 'goal/journalEdit',
  }) satisfies FormSettings<Name>
