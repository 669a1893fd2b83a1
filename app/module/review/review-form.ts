import { readInteger, readText } from '@/global/request/values'
import { unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import type { Reviews } from './reviews'

interface Props {
  reviews: Reviews
  /** What is reviewed, or the review that is to be changed. */
  id?: string
  iReviewId?: string
}

/** A new review, or a change of an old one. */
export default formScreen(({ reviews, id, iReviewId }: Props) => {
  const { apiPrefix, parent, form } = reviews
  return {
    title: iReviewId ? 'Edit Review' : 'Add Review',
    ...(iReviewId && { load: { api: `${apiPrefix}/form_edit_review`, data: { iReviewId } } }),
    data: iReviewId ? { iReviewId } : { [parent]: id, iRateValue: 0 },
    // Fields that the form doesn't show go back as they came.
    fill: ({ aItem }) =>
      iReviewId && {
        ...aItem,
        iRateValue: readInteger(aItem.iRateValue),
        ...(form.hasTitle && { sTitle: unescapeHTML(aItem.sTitle) }),
        sContent: readText(aItem.sContent),
      },
    fields: [
      {
        name: 'iRateValue',
        label: 'Rate',
        kind: 'stars',
        check: (stars, { sContent }) => !stars && (form.isStarsFirst || !!sContent) && 'Rate is required',
      },
      { name: 'sTitle', label: 'Title', placeholder: 'Title here...', show: form.hasTitle },
      {
        name: 'sContent',
        label: 'Review',
        placeholder: form.placeholder,
        kind: 'markup',
        input: { rows: 6 },
        required: 'Review content is required',
      },
    ],
    api: `${apiPrefix}/${iReviewId ? 'edit' : 'add'}_review`,
  }
})
