import { topicBoardOf } from '../content/discussions.ts'
import { now, toTimestamp } from '../content/days.ts'
import { currencies, listingCategories, listingsOf, type SiteListing } from '../content/listings.ts'
import { reactionsOf } from '../content/likes.ts'
import { photosOf, toPhotoRow } from '../content/photos.ts'
import { reviewStoreOf } from '../content/reviews.ts'
import { videosOf } from '../content/videos.ts'
import { type Call, drop, ensureMarkup, getPage, isFound, requireItem, type SitePart, toMarkup } from '../site.ts'

const privacies = [
  { id: 'everyone', title: 'Everyone' },
  { id: 'registered', title: 'Everybody who is signed in' },
  { id: 'owner', title: 'Only Me' },
]
const choices = {
  categoryOptions: listingCategories.slice(1),
  currencyOptions: currencies,
  viewOptions: privacies,
}

const listing: SitePart = site => {
  const listings = listingsOf(site)
  const reviews = reviewStoreOf(site, 'vtlisting')
  const followed = new Set<number>()
  const withListing = requireItem(({ iListingId }) => listings.find(({ id }) => id === Number(iListingId)))
  const getLikerIds = ({ id }: SiteListing) =>
    reactionsOf(site)({ iItemId: id, sItemType: 'vtlistings_listing' }, 'like')

  const serializeListing = (listing: SiteListing, me: number) => {
    const { id, owner } = listing
    const isMine = owner === me
    const isIn = ({ parent }: { parent: string }) => parent === `vtlistings_listing/${id}`
    const photos = photosOf(site).photos.filter(isIn).map(toPhotoRow)
    const videos = videosOf(site).filter(isIn)
    const { sFullName, imgIcon, sEmail } = site.member(owner)!
    const likes = getLikerIds(listing)
    return {
      iListingId: id,
      sTitle: listing.title,
      sPrice: new Intl.NumberFormat('en-US', { style: 'currency', currency: listing.currency }).format(listing.price),
      sLocation: listing.place,
      fRateValue: reviews.getRating(id),
      iTotalRate: reviews.of(id).length,
      iTotalView: listing.views,
      iTotalLike: likes.size,
      iTotalListing: listings.filter(other => other.owner === owner).length,
      sCategoryTitle: listingCategories.find(category => category.id === listing.category)?.title ?? '',
      sStatus: listing.status,
      sApprovedStatus: listing.approval,
      iEndDate: listing.end,
      bIsExpired: !!listing.end && listing.end < now(),
      sShortDesc: listing.short,
      sDesc: listing.description,
      sAboutUs: listing.about,
      bIsFollowing: followed.has(owner),
      bCanFollow: !isMine,
      sSellerEmail: sEmail,
      sFullPhotoUrl: photos[0]?.sFullPhotoUrl ?? '',
      aPhoto: photos,
      aVideo: videos.map(({ iVideoId, sFullPhotoUrl }) => ({
        iVideoId,
        sModelType: 'video',
        sPhotoUrl: sFullPhotoUrl,
      })),
      bIsLiked: likes.has(me),
      bCanView: isMine || listing.view !== 'owner',
      bCanComment: true,
      bCanReview: !isMine && !reviews.of(id).some(({ by }) => by === me),
      bCanUploadPhotos: isMine,
      bCanUploadVideos: isMine,
      bCanCreateTopic: true,
      iTotalAlbums: photosOf(site).albums.filter(isIn).length,
      iTotalVideos: videos.length,
      iTotalTopics: topicBoardOf(site, 'vtlisting').topicsOf(id).length,
      iUserId: owner,
      sFullName,
      sUserImage: imgIcon,
    }
  }

  const orders: Record<string, (a: SiteListing, b: SiteListing) => number> = {
    most_recent: (a, b) => b.time - a.time,
    most_viewed: (a, b) => b.views - a.views,
    most_liked: (a, b) => getLikerIds(b).size - getLikerIds(a).size,
    most_discussed: (a, b) => reviews.of(b.id).length - reviews.of(a.id).length,
    title: (a, b) => a.title.localeCompare(b.title),
  }

  const updateListing = (listing: SiteListing, { data }: Call) =>
    Object.assign(listing, {
      title: toMarkup(data.sTitle),
      short: ensureMarkup(data.sShortDescription),
      description: ensureMarkup(data.sDescription),
      about: ensureMarkup(data.sAboutUs),
      price: data.sPrice,
      currency: data.sCurrencyId,
      category: Number(data.iCategoryId),
      place: toMarkup(data.sLocation ?? '0'),
      lat: data.sLat,
      long: data.sLong,
      end: Number(data.bIsEnd) ? toTimestamp(data.end_date, data.end_time) : 0,
      view: data.sAuthView,
    })

  return {
    allows: ['view', 'create', 'edit', 'delete', 'add_photos', 'add_videos', 'share', 'report'].map(
      action => `vtlistings_listing.${action}`,
    ),
    requests: {
      'vtlisting/formsearch': () => ({ categoryOptions: listingCategories }),
      'vtlisting/fetch': ({ data, me }) => {
        const found = listings.filter(
          ({ owner, title, short, category, place }) =>
            (data.sView !== 'my' || owner === me.iUserId) &&
            isFound(data.sSearch, title, short) &&
            (!Number(data.iCategoryId) || category === Number(data.iCategoryId)) &&
            // The stand-in doesn't calculate distances. It finds listings in the same town.
            isFound(data.sLocation?.split(', ')[1], place),
        )
        return getPage(found.sort(orders[data.sOrder]), data.iPage, data.iLimit).map(listing =>
          serializeListing(listing, me.iUserId),
        )
      },
      'vtlisting/detail': withListing((listing, { me }) => serializeListing(listing, me.iUserId)),

      'vtlisting/delete': withListing(listing => {
        drop(listings, listing)
        return { message: 'Your listing was deleted.' }
      }),
      'vtlisting/open': withListing(listing => void (listing.status = 'open')),
      'vtlisting/close': withListing(listing => void (listing.status = 'closed')),
      'vtlisting/follow_seller': withListing(({ owner }) => void followed.add(owner)),
      'vtlisting/unfollow_seller': withListing(({ owner }) => void followed.delete(owner)),
      'vtlisting/transfer_owner': withListing((listing, { data }) => {
        listing.owner = data.iUserId
        return { message: 'The listing has a new owner.' }
      }),

      'vtlisting/formadd': () => choices,
      'vtlisting/formedit': withListing(listing => ({
        ...choices,
        aItem: {
          sTitle: listing.title,
          iCategoryId: listing.category,
          sShortDesc: listing.short,
          sDesc: listing.description,
          sAboutUs: listing.about,
          fPrice: listing.price,
          sCurrency: listing.currency,
          iEndDate: listing.end,
          auth: { view: listing.view },
          sLocation: listing.place,
          sLat: listing.lat,
          sLong: listing.long,
        },
      })),
      'vtlisting/add': call => {
        const made = {
          id: site.newId(),
          owner: call.me.iUserId,
          status: 'open',
          approval: 'approved',
          views: 0,
          time: now(),
        } as SiteListing
        listings.unshift(updateListing(made, call))
        return { message: 'Your listing was posted.' }
      },
      'vtlisting/edit': withListing((listing, call) => {
        updateListing(listing, call)
        return { message: 'Your listing was changed.' }
      }),
    },
  }
}

export default listing
