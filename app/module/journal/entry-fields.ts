import type { Field, FormSettings } from '@/global/base/form/form-settings'
import type { English } from '@/global/language/language'
import { isSet, readText } from '@/global/request/values'
import { isBlank } from '@/global/text/edited'
import { hasMarkup, toTypedText } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import EntryTitle from './entry-title.vue'

type Name = 'sTitle' | 'sDescription'

/** The field for the text of an entry. `emptyError` is the error message if there is no text. */
export const getEntryTextField = (emptyError: English): Field<'sDescription'> => ({
  name: 'sDescription',
  label: 'Start writing',
  kind: 'markup',
  labelInside: true,
  initial: '',
  // The box fills the screen, and grows with the text.
  inputProps: { style: { minHeight: 'max(40vh, 100vh - 240px)' }, grows: true },
  validate(text) {
    // Markup may be blank although it isn't empty, such as "<p></p>".
    const isMissing = hasMarkup(text) ? isBlank(text) : isEmpty(text)
    return isMissing && emptyError
  },
})

/**
 * The fields of an entry. With `isTitleLocked`, the title is shown as text and can't be changed. With `isAnswer`, the
 * note "Self-examination" stands above it, because the entry answers one of those questions.
 */
export const getEntryFields = ({ isTitleLocked = false, isAnswer = false } = {}): Field<Name>[] => [
  {
    name: 'sTitle',
    label: 'Title',
    labelInside: true,
    initial: '',
    ...(isTitleLocked ? { kind: EntryTitle, inputProps: { isAnswer } } : { kind: 'title' }),
    validate: title => isEmpty(title) && 'Please enter Entry Title.',
  },
  getEntryTextField('Please write your entry.'),
]

/** The settings of a form that edits an entry. With `isTitleLocked`, only its text can be changed. */
export const getEditFormSettings = (iJournalId: string, { isTitleLocked = false } = {}) =>
  ({
    isSheet: true,
    load: {
      api: 'goal/journalItemEdit',
      data: { iJournalId },
      method: 'get',
      failText: 'Can not get data from server',
    },
    data: { iJournalId },
    fill: ({ title, description }) => ({ sTitle: toTypedText(title), sDescription: readText(description) }),
    fields(_data, { title, is_self }) {
      // The entry answers a question, which is its title.
      const isAnswer = isSet(is_self)
      // A missing title can always be entered.
      const isLocked = !isEmpty(title) && (isTitleLocked || isAnswer)
      return getEntryFields({ isTitleLocked: isLocked, isAnswer })
    },
    api: 'goal/journalEdit',
  }) satisfies FormSettings<Name>
