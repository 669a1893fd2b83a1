import {
  classifiedCategories,
  isPhotoOf,
  listingsOf,
  serializeListing,
  type SiteListing,
} from '../content/classifieds.ts'
import { now } from '../content/days.ts'
import { makePhoto, photosOf, toPhotoRow } from '../content/photos.ts'
import { makePost, postsOf } from '../content/posts.ts'
import { type Call, drop, ensureMarkup, getPage, isFound, requireItem, type SitePart, toMarkup } from '../site.ts'

const privacies = [
  { sValue: 'everyone', sPhrase: 'Everyone' },
  { sValue: 'friends', sPhrase: 'Friends &amp; followers' },
  { sValue: 'only_me', sPhrase: 'Only Me' },
]

/** The names of custom fields, which each site defines for itself. */
const PRICE = 'custom_12'
const PLACE = 'custom_13'

const getFormOptions = ({ price, place }: Partial<SiteListing> = {}) => ({
  category_options: classifiedCategories,
  view_options: privacies,
  comment_options: privacies,
  custom_fields: {
    price: { alias_field: PRICE, label: 'Price in Euro', required: true, value: price },
    location: { alias_field: PLACE, label: 'Location', required: false, value: place },
  },
  permissions: { bCanUploadPhoto: true },
})

const orders: Record<string, (listing: SiteListing) => number> = {
  most_recent: ({ iTimeStamp }) => iTimeStamp,
  most_viewed: ({ iTotalView }) => iTotalView,
}

const classified: SitePart = site => {
  const listings = listingsOf(site)
  const { photos } = photosOf(site)
  const withListing = requireItem(({ iListingId }) =>
    listings.find(listing => listing.iListingId === Number(iListingId)),
  )

  const searchListings = (data: Call['data'], isListed: (listing: SiteListing) => boolean) => {
    const order = orders[data.sOrderBy]!
    const found = listings
      .filter(isListed)
      .filter(({ sTitle, sBody }) => isFound(data.sSearchText, sTitle, sBody))
      .filter(({ iCategoryId }) => !Number(data.iCategory) || iCategoryId === Number(data.iCategory))
      .filter(({ price }) => price >= Number(data.price_from || 0) && price <= Number(data.price_to || Infinity))
      .filter(({ place }) => isFound(data.near, place))
      .sort((a, b) => order(b) - order(a))
    return getPage(found, data.iPage, data.iAmountOfClassified).map(listing => serializeListing(site, listing))
  }
  const readForm = ({ data }: Call) => ({
    sTitle: toMarkup(data.sTitle),
    sBody: ensureMarkup(data.sBody),
    iCategoryId: Number(data.iCategoryId) || 0,
    price: Number(data[PRICE]) || 0,
    place: toMarkup(data[PLACE]),
    auth: { view: data.sViewPrivacy, comment: data.sCommentPrivacy },
  })
  /** Adds the uploaded photo after the others, because the first photo of a listing is its main photo. */
  const addPhoto = ({ iListingId }: SiteListing, { me, files }: Call) => {
    const { url, name: sTitle } = files[0]!
    const reference = { sModelType: 'classified_photo', parent: `classified/${iListingId}` }
    const photo = makePhoto(site, { by: me.iUserId, url, sTitle, ...reference })
    photos.push(photo)
    return toPhotoRow(photo)
  }

  return {
    allows: ['classified.view', 'classified.create', 'classified.edit', 'classified.photo', 'classified.delete'],
    requests: {
      'classified/fetch': ({ data }) => searchListings(data, ({ bIsClosed }) => !bIsClosed),
      'classified/my': ({ data, me }) => searchListings(data, ({ by }) => by === me.iUserId),
      'classified/form_search': () => ({
        category_options: classifiedCategories,
        custom_fields: { price_field: { min: 'price_from', max: 'price_to' }, location_field: 'near' },
      }),
      'classified/detail': withListing(listing => serializeListing(site, listing)),
      'classified/open': withListing(listing => void (listing.bIsClosed = false)),
      'classified/close': withListing(listing => {
        listing.bIsClosed = true
        return { message: 'Your listing was closed.' }
      }),
      'classified/delete': withListing(listing => {
        drop(listings, listing)
        return { message: 'Your listing was deleted.' }
      }),
      'classified/form_create': () => getFormOptions(),
      'classified/form_edit': withListing(listing => ({
        ...serializeListing(site, listing),
        ...getFormOptions(listing),
      })),
      'classified/create': call => {
        const listing = {
          iListingId: site.newId(),
          by: call.me.iUserId,
          iTimeStamp: now(),
          iTotalView: 0,
          bIsClosed: false,
          ...readForm(call),
        }
        listings.unshift(listing)
        if (call.files.length) addPhoto(listing, call)
        const attachment = { sModelType: 'classified', ...serializeListing(site, listing), sDescription: listing.sBody }
        const post = { sActionType: 'classified_new', aAttachments: [attachment] }
        postsOf(site).unshift(makePost(site.newId(), listing.by, post))
        return { iListingId: listing.iListingId, message: 'Your listing was saved.' }
      },
      'classified/update': withListing((listing, call) => {
        Object.assign(listing, readForm(call), { iMainPhotoId: call.data.iMainPhotoId })
        return { message: 'Your listing was saved.' }
      }),
      'classified/upload': withListing(addPhoto),
      'classified/photo_delete': withListing((listing, { data }) => {
        const photo = photos.filter(isPhotoOf(listing)).find(({ iPhotoId }) => iPhotoId === Number(data.iPhotoId))
        if (photo) drop(photos, photo)
        return { message: 'The photo was deleted.' }
      }),
    },
  }
}

export default classified
