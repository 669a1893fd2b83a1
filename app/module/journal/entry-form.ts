import type { Field, FormSettings } from '@/global/base/form/form-settings'
import { isSet, readText } from '@/global/request/values'
import { isBlank } from '@/global/text/edited'
import { hasMarkup, readWritten } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import EntryTitle from './entry-title.vue'

type Name = 'sTitle' | 'sDescription'

/** What the messages call an entry. */
const missing = {
  Entry: { title: 'Please enter Entry Title.', text: 'Please enter Entry Description.' },
  Journal: { title: 'Please enter Journal Title.', text: 'Please enter Journal Description.' },
  Answer: { title: 'Please enter Answer Title.', text: 'Please enter Answer Description.' },
} as const
type Kind = keyof typeof missing

/** The text of an entry. */
export const getEntryText = (kind: Kind): Field<'sDescription'> => ({
  name: 'sDescription',
  label: 'Start writing',
  kind: 'markup',
  bare: true,
  start: '',
  // Fills the screen, and grows with the text.
  input: { style: { minHeight: 'max(40vh, 100vh - 240px)', fieldSizing: 'content' } },
  check: text => (hasMarkup(text) ? isBlank(text) : isEmpty(text)) && missing[kind].text,
})

/** `kind` is what the messages call an entry. A title that can't be changed is drawn as one. */
const getEntryTitle = (kind: Kind, isLocked: boolean, isAnswer: boolean): Field<'sTitle'> => ({
  name: 'sTitle',
  label: 'Title',
  bare: true,
  start: '',
  ...(isLocked ? { kind: EntryTitle, input: { isAnswer } } : { kind: 'long', input: { rows: 2 } }),
  check: title => isEmpty(title) && missing[kind].title,
})

export const getEntryFields = (isLocked = false, isAnswer = false): Field<Name>[] => [
  getEntryTitle('Entry', isLocked, isAnswer),
  getEntryText('Entry'),
]

/** For changing an entry; with `isTitleLocked` only its text. */
export const getEntrySettings = (iJournalId: string, isTitleLocked = false) =>
  ({
    isSheet: true,
    load: {
      api: 'goal/journalItemEdit',
      data: { iJournalId },
      method: 'get',
      failText: 'Can not get data from server',
    },
    data: { iJournalId },
    fill: ({ title, description }) => ({ sTitle: readWritten(title), sDescription: readText(description) }),
    fields: (_data, { title, is_self }) => [
      getEntryTitle('Journal', (isTitleLocked || isSet(is_self)) && !isEmpty(title), isSet(is_self)),
      getEntryText('Journal'),
    ],
    api: 'goal/journalEdit',
  }) satisfies FormSettings<Name>
