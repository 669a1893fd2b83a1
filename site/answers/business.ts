import { BUSINESS_TYPE, businessCategories, businessesOf, type SiteBusiness } from '../content/businesses.ts'
import { topicBoardOf } from '../content/discussions.ts'
import { eventsOf } from '../content/events.ts'
import { toPerson } from '../content/members.ts'
import { type Kind, musicOf } from '../content/music.ts'
import { addUploadedPhoto, photosOf } from '../content/photos.ts'
import { serializeReactions } from '../content/reactions.ts'
import { relationsOf } from '../content/relations.ts'
import { reviewStoreOf } from '../content/reviews.ts'
import { videosOf } from '../content/videos.ts'
import { serializeEvent } from './event.ts'
import { type Call, drop, getPage, isFound, refuse, requireItem, type SitePart } from '../site.ts'

const getAddress = ({ places: [place] }: SiteBusiness) => place?.address ?? ''

const questions = [
  [
    'How do I put my business on the site?',
    'Tap the plus above the list, choose a package and fill in the form. <b>It shows once it has been approved.</b>',
  ],
  [
    'Somebody else has made a page for my business. What now?',
    'Open the page and choose “Claim Business”. We look at every claim ourselves, which takes <a href="https://example.com/claims">up to three days</a>.',
  ],
  ['Can I close it over the summer &amp; open it again?', 'Yes, as often as you like. Nothing on it is lost.'],
].map(([sTitle, sAnswer]) => ({ sTitle, sAnswer }))

const week = ['Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday', 'Sunday']

const business: SitePart = site => {
  const businesses = businessesOf(site)
  const reviews = reviewStoreOf(site, 'vtbusinesspages')
  const withBusiness = requireItem(({ iBusinessId }) => businesses.find(({ id }) => id === Number(iBusinessId)))

  const music = musicOf(site)
  const getEvents = (businessId: number) =>
    eventsOf(site).filter(({ parent }) => parent === `${BUSINESS_TYPE} ${businessId}`)

  const countMusic = (kind: Kind, businessId: number) =>
    music[kind].filter(({ parent }) => parent === `${BUSINESS_TYPE} ${businessId}`).length

  const serializeBusiness = (business: SiteBusiness, me: number) => {
    const { id, owner, members, invited, asking, followers, claims, status, contact } = business
    const [isOwner, isMember] = [owner === me, members.has(me)]
    const isOpen = status === 'published'
    const isStranger = isOpen && !isMember && !invited.has(me) && !asking.has(me)
    const category = businessCategories.find(other => other.id === business.category)?.title ?? ''
    const parent = `${BUSINESS_TYPE}/${id}`
    const { iTotalLike, bIsLiked } = serializeReactions(site, id, BUSINESS_TYPE) as Record<string, unknown>
    return {
      iBusinessId: id,
      sTitle: business.title,
      sPhotoUrl: business.photo,
      sFullPhotoUrl: business.photo,
      sDescription: business.description,
      sShortDesc: business.short,
      sCategory: category,
      aFullCategory: [['All businesses', category], ...(id % 3 === 2 ? [['Neighbourhood', 'Porto', 'Centre']] : [])],
      sLocation: getAddress(business),
      aLocations: business.places.map(({ title, address }) => ({ sLocationTitle: title, sLocation: address })),
      iSize: business.size,
      fRating: business.rating,
      sStatus: status,
      sClaimingStatus: claims.get(me) ?? '',
      aCoverPhotos: business.covers.map(({ url }) => ({ sPhotoUrl: url })),
      aCoverPhotosEdit: business.covers.map(cover => ({ iCoverId: cover.id, sPhotoUrl: cover.url })),
      iMaxCover: 5,
      aOperatingHours: week.map((sDay, i) =>
        i === 6
          ? { sDay, sFrom: 'CLOSED', sTo: '' }
          : { sDay, sFrom: i === 5 ? '10:00 AM' : '7:30 AM', sTo: '8:00 PM' },
      ),
      aFounders: [{ id: owner, title: site.member(owner)!.sTitle }, ...(id % 2 ? [{ title: 'Old Mr Lopes' }] : [])],
      aWebAddress: contact.web ? [`<a href="${contact.web}">${contact.web}</a>`] : [],
      sEmail: contact.email,
      aPhone: contact.phone ? [contact.phone] : false,
      aFax: contact.fax ? [contact.fax] : [],
      aAvailableModules: isOpen
        ? ['vtbusinesspages_album', 'video', 'vtbusinesspages_topic', 'event', 'music_playlist', 'vtmusic_song']
        : false,
      user: toPerson(site.member(owner)!),
      iTotalLike,
      iTotalReview: reviews.of(id).length,
      iTotalMember: members.size,
      iTotalFollow: followers.size,
      iTotalPhotos: photosOf(site).photos.filter(photo => photo.parent === parent).length,
      iTotalVideos: videosOf(site).filter(video => video.parent === parent).length,
      iTotalTopic: topicBoardOf(site, 'vtbusinesspages').topicsOf(id).length,
      iTotalEvents: getEvents(id).length,
      iTotalMusicPlaylist: countMusic('playlist', id),
      iTotalVMSong: countMusic('song', id),
      iTotalVMAlbum: countMusic('album', id),
      sPackageName: 'Small house',
      sApprovedDate: business.time,
      sExpireDate: business.time + 90 * 86_400,
      sLastPaymentDate: id % 2 ? business.time : '',
      bIsFeatured: id % 3 === 0,
      sFeatureExpirationDate: '',

      bCanClaim: status === 'unclaimed' && !claims.has(me),
      bIsClaiming: claims.has(me),
      bIsInvited: invited.has(me),
      bIsSentRequest: asking.has(me),
      bIsRequireApproval: business.isClosed ? 1 : 0,
      bCanRequest: isStranger && !!business.isClosed,
      bCanJoin: isStranger && !business.isClosed,
      bCanLeave: isMember && !isOwner,
      bCanLike: isOpen,
      bIsLiked,
      bCanFollow: isOpen,
      bIsFollowing: followers.has(me),
      bCanFavourite: isOpen,
      bIsFavourite: business.favourites.has(me),
      bCanShare: isOpen,
      bCanInvite: isMember,
      bCanCheckin: isOpen,
      bCanReport: !isOwner,
      bCanMessageOwner: !isOwner,
      bCanEdit: isOwner,
      bCanOpenClose: isOwner,
      bCanDelete: isOwner,
      bCanReview: isOpen && !isOwner && !reviews.of(id).some(({ by }) => by === me),
      bCanUploadPhoto: isMember,
      bCanCreateVideo: isMember,
      bCanCreateEvent: isMember,
      bCanCreateTopic: isMember,
    }
  }

  type Change = (business: SiteBusiness, me: number, data: Call['data']) => unknown
  /** Creates the handler of an action on a business, such as following it. The handler returns the changed business. */
  const createBusinessHandler = (message: string, run: Change) =>
    withBusiness((business, { me, data }) => {
      run(business, me.iUserId, data)
      return { message, aItem: serializeBusiness(business, me.iUserId) }
    })
  const join: Change = ({ invited, members }, me) => [invited.delete(me), members.add(me)]

  const views: Record<string, (business: SiteBusiness, me: number) => boolean> = {
    all: ({ status, isHidden }) => ['published', 'unclaimed'].includes(status) && !isHidden,
    my: ({ owner }, me) => owner === me,
    my_claiming: ({ claims }, me) => claims.has(me),
    my_favourite: ({ favourites }, me) => favourites.has(me),
    my_following: ({ followers }, me) => followers.has(me),
  }
  const orders: Record<string, (a: SiteBusiness, b: SiteBusiness) => number> = {
    'business.business_id': (a, b) => b.time - a.time,
    'business.name': (a, b) => a.title.localeCompare(b.title),
    follow_count: (a, b) => b.followers.size - a.followers.size,
    review_count: (a, b) => reviews.of(b.id).length - reviews.of(a.id).length,
    rating: (a, b) => b.rating - a.rating,
  }
  const matchesSearch = (business: SiteBusiness, { sStatusClaimed = 'all', sStatus = 'all', ...data }: Call['data']) =>
    isFound(data.sSearch, business.title) &&
    (!Number(data.iCategoryId) || business.category === Number(data.iCategoryId)) &&
    (sStatusClaimed === 'all' || (business.status === 'unclaimed') === (sStatusClaimed === '1')) &&
    (sStatus === 'all' || business.status === sStatus) &&
    String(data.sLocationAddress ?? '')
      .split(', ')
      .some(part => isFound(part, getAddress(business)))

  const serializeMembers = (ids: Iterable<number>, { owner }: SiteBusiness) =>
    [...ids].map(id => {
      const { iUserId, sTitle, imgIcon } = site.member(id)!
      return { iUserId, sTitle, sPhotoUrl: imgIcon, sRole: id === owner ? 'Owner' : 'Member' }
    })

  return {
    allows: ['vtbusinesspages_business.view', 'vtbusinesspages_business.create'],
    requests: {
      'vtbusinesspages/form_search': () => ({ categoryOptions: businessCategories }),
      'vtbusinesspages/fetch': ({ data, me }) => {
        const found = businesses
          .filter(business => views[data.sView]!(business, me.iUserId) && matchesSearch(business, data))
          .sort(orders[data.sOrder] ?? orders['business.business_id'])
        return getPage(found, data.iPage, data.iLimit).map(business => serializeBusiness(business, me.iUserId))
      },
      'vtbusinesspages/fetch_faqs': () => questions,
      'vtbusinesspages/detail': withBusiness((business, { me }) => serializeBusiness(business, me.iUserId)),

      'vtbusinesspages/claim': createBusinessHandler('Your claim was sent.', ({ claims }, me) =>
        claims.set(me, 'pending'),
      ),
      'vtbusinesspages/delete_claim': createBusinessHandler('', ({ claims }, me) => claims.delete(me)),
      'vtbusinesspages/accept_invite': createBusinessHandler('You are a member now.', join),
      'vtbusinesspages/join': createBusinessHandler('You are a member now.', join),
      'vtbusinesspages/ignore_invite': createBusinessHandler('', ({ invited }, me) => invited.delete(me)),
      'vtbusinesspages/request_invite': createBusinessHandler('Your request was sent.', ({ asking }, me) =>
        asking.add(me),
      ),
      'vtbusinesspages/cancel_request': createBusinessHandler('', ({ asking }, me) => asking.delete(me)),
      'vtbusinesspages/leave': createBusinessHandler('You have left.', ({ members }, me) => members.delete(me)),
      'vtbusinesspages/follow': createBusinessHandler('You follow this business.', ({ followers }, me) =>
        followers.add(me),
      ),
      'vtbusinesspages/unfollow': createBusinessHandler('', ({ followers }, me) => followers.delete(me)),
      'vtbusinesspages/favourite': createBusinessHandler('It is one of your favourites.', ({ favourites }, me) =>
        favourites.add(me),
      ),
      'vtbusinesspages/unfavourite': createBusinessHandler('', ({ favourites }, me) => favourites.delete(me)),
      'vtbusinesspages/checkin': createBusinessHandler('You have checked in.', () => {}),
      'vtbusinesspages/close': createBusinessHandler(
        'The business is closed.',
        business => (business.status = 'closed'),
      ),
      'vtbusinesspages/open': createBusinessHandler(
        'The business is open.',
        business => (business.status = 'published'),
      ),
      'vtbusinesspages/delete': withBusiness((business, { me }) =>
        business.owner === me.iUserId ? drop(businesses, business) : refuse('This page is not yours.'),
      ),

      'vtbusinesspages/fetch_members': withBusiness((business, { data }) =>
        getPage(serializeMembers(business.members, business), data.iPage, data.iLimit),
      ),
      'vtbusinesspages/fetch_followers': withBusiness(business => serializeMembers(business.followers, business)),
      'vtbusinesspages/fetch_events': withBusiness(({ id }, { data }) =>
        getPage(getEvents(id), data.iPage, data.iLimit).map(event => serializeEvent(site, event)),
      ),
      'vtbusinesspages/upload_photo': withBusiness(({ id }, call) =>
        addUploadedPhoto(site, call, { parent: `${BUSINESS_TYPE}/${id}` }),
      ),
      'vtbusinesspages/getinvitepeople': withBusiness(({ members, invited }) => {
        const { friends, rows } = relationsOf(site)
        return rows(({ iUserId }) => friends.has(iUserId) && !members.has(iUserId) && !invited.has(iUserId))
      }),
      'vtbusinesspages/invite': withBusiness(({ invited }, { data }) => {
        for (const id of data.sUserIds.split(',')) invited.add(Number(id))
      }),
    },
  }
}

export default business
