import type { Field, FormSettings } from '@/global/base/form/form-settings'
import type { English } from '@/global/language/language'
import { isSet, readText } from '@/global/request/values'
import { isBlank } from '@/global/text/edited'
import { hasMarkup, toTyped } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import EntryTitle from './entry-title.vue'

type Name = 'sTitle' | 'sDescription'

/** The text of an entry. `missing` is the message when there is none. */
export const getEntryText = (missing: English): Field<'sDescription'> => ({
  name: 'sDescription',
  label: 'Start writing',
  kind: 'markup',
  bare: true,
  start: '',
  // Fills the screen, and grows with the text.
  input: { style: { minHeight: 'max(40vh, 100vh - 240px)' }, grows: true },
  check: text => (hasMarkup(text) ? isBlank(text) : isEmpty(text)) && missing,
})

/** A title that can't be changed is drawn as one. */
export const getEntryFields = (isLocked = false, isAnswer = false): Field<Name>[] => [
  {
    name: 'sTitle',
    label: 'Title',
    bare: true,
    start: '',
    ...(isLocked ? { kind: EntryTitle, input: { isAnswer } } : { kind: 'title' }),
    check: title => isEmpty(title) && 'Please enter Entry Title.',
  },
  getEntryText('Please write your entry.'),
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
    fill: ({ title, description }) => ({ sTitle: toTyped(title), sDescription: readText(description) }),
    fields: (_data, { title, is_self }) =>
      getEntryFields((isTitleLocked || isSet(is_self)) && !isEmpty(title), isSet(is_self)),
    api: 'goal/journalEdit',
  }) satisfies FormSettings<Name>
