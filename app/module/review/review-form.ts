import { readInteger, readText } from '@/global/request/values'
import { unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import type { ReviewKind } from './reviews'

interface Props {
  kind: ReviewKind
  /** The item to review, for a new review. */
  id?: string
  /** The review to change. */
  iReviewId?: string
}

/** The form that adds or changes a review. */
export default formScreen(({ kind, id, iReviewId }: Props) => {
  const { apiPrefix, idField, hasTitle, form } = kind
  return {
    title: iReviewId ? 'Edit Review' : 'Add Review',
    ...(iReviewId && { load: { api: `${apiPrefix}/form_edit_review`, data: { iReviewId } } }),
    data: iReviewId ? { iReviewId } : { [idField]: id, iRateValue: 0 },
    // Fields that the form doesn't show are sent back unchanged.
    fill: ({ aItem }) =>
      iReviewId && {
        ...aItem,
        iRateValue: readInteger(aItem.iRateValue),
        ...(hasTitle && { sTitle: unescapeHTML(aItem.sTitle) }),
        sContent: readText(aItem.sContent),
      },
    fields: [
      {
        name: 'iRateValue',
        label: 'Rate',
        kind: 'stars',
        validate(stars, { sContent }) {
          // Only the first error is shown. If the text is missing, too, some kinds of reviews ask for that first.
          const asksForTextFirst = !sContent && !form.isStarsFirst
          return !stars && !asksForTextFirst && 'Rate is required'
        },
      },
      { name: 'sTitle', label: 'Title', placeholder: 'Title here...', show: hasTitle },
      {
        name: 'sContent',
        label: 'Review',
        placeholder: form.placeholder,
        kind: 'markup',
        inputProps: { rows: 6 },
        required: 'Review content is required',
      },
    ],
    api: `${apiPrefix}/${iReviewId ? 'edit' : 'add'}_review`,
  }
})
