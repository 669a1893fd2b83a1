import { now } from '../content/days.ts'
import { toPerson } from '../content/members.ts'
import { reviewStoreOf, type SiteReview } from '../content/reviews.ts'
import {
  addPrefix,
  drop,
  ensureMarkup,
  getPage,
  type Handler,
  refuse,
  requireItem,
  type Site,
  type SitePart,
  toMarkup,
} from '../site.ts'

function createReviewHandlers(site: Site, reviewedType: string, idField: string): Record<string, Handler> {
  const reviews = reviewStoreOf(site, reviewedType)
  const withReview = requireItem(({ iReviewId }) => reviews.find(iReviewId))
  const serializeReview = ({ id, by, stars, title, text, time }: SiteReview) => ({
    iReviewId: id,
    iRateValue: stars,
    sTitle: title,
    sContent: text,
    user: toPerson(site.member(by)!),
    iTimeStamp: time,
    bCanEdit: by === site.me.iUserId,
    bCanDelete: by === site.me.iUserId,
  })
  const readForm = (data: Record<string, unknown>) => ({
    stars: Number(data.iRateValue),
    title: toMarkup(data.sTitle),
    text: ensureMarkup(data.sContent),
  })
  const requests: Record<string, Handler> = {
    fetch_review: ({ data }) => getPage(reviews.of(data[idField]), data.iPage, data.iLimit).map(serializeReview),
    add_review: ({ data, me }) => {
      const list = reviews.of(data[idField])
      if (list.some(({ by }) => by === me.iUserId)) return refuse('You have written a review already.')
      const id = Number(data[idField])
      list.unshift({ id: reviews.newId(id), parent: id, by: me.iUserId, time: now(), ...readForm(data) })
      return { message: 'Thank you for your review.' }
    },
    form_edit_review: withReview(review => ({ aItem: serializeReview(review) })),
    edit_review: withReview((review, { data }) => {
      Object.assign(review, readForm(data))
      return { message: 'Your review was changed.' }
    }),
    delete_review: withReview(review => {
      drop(reviews.of(review.parent), review)
      return { message: 'Your review was deleted.', bCanReview: true }
    }),
  }
  return addPrefix(`${reviewedType}/`, requests)
}

/** The reviews of listings and business pages, whose requests have the same form. */
const review: SitePart = site => ({
  requests: {
    ...createReviewHandlers(site, 'vtlisting', 'iListingId'),
    ...createReviewHandlers(site, 'vtbusinesspages', 'iBusinessId'),
  },
})

export default review
