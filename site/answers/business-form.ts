import { businessCategories, businessesOf, type SiteBusiness } from '../content/businesses.ts'
import { now } from '../content/days.ts'
import { type Call, drop, ensureMarkup, requireItem, type SitePart, toMarkup } from '../site.ts'

const packages = [
  {
    iPackageId: 1,
    sTitle: 'Small house',
    sCurrencySymbol: '$0.00',
    iValidAmount: 30,
    sFeatures: 'A page, its reviews, and as many members as there are.',
    sModules: 'Photos, Events',
    sDescription: '',
  },
  {
    iPackageId: 2,
    sTitle: 'Corner shop &amp; café',
    sCurrencySymbol: '$12.00',
    iValidAmount: 365,
    sFeatures: 'Everything in the small house, and a place at the top of the list.',
    sModules: 'Photos, Videos, Discussions, Events, Music',
    sDescription:
      'For whoever opens the door every morning. Your page stands above the others in its category, and we send you <b>a letter each month</b> that says how many have come by.',
  },
  { iPackageId: 3, sTitle: 'One day', sCurrencySymbol: '$1.00', iValidAmount: 1, sFeatures: 'For a fair or a party.' },
]

/** The forms that create and change business pages. */
const businessForm: SitePart = site => {
  const businesses = businessesOf(site)
  const withBusiness = requireItem(({ iBusinessId }) => businesses.find(({ id }) => id === Number(iBusinessId)))

  const updateBusiness = (business: SiteBusiness, { data }: Call) => {
    const { sLocationAddress: address, sLat: lat, sLong: long } = data
    Object.assign(business, {
      title: toMarkup(data.sTitle),
      short: ensureMarkup(data.sShortDesc),
      description: ensureMarkup(data.sDescription),
      category: Number(data.iCategoryId),
      isHidden: !data.bIsSearch,
      isClosed: !!data.bIsRequireApproval,
      size: data.iSize,
      places: address ? [{ title: '', address: toMarkup(address), lat, long }] : [],
      contact: {
        web: data.sWebAddress ?? '',
        phone: data.sPhone ?? '',
        fax: data.sFax ?? '',
        email: data.sEmail ?? '',
        facebook: data.sFacebook ?? '',
        twitter: data.sTwitter ?? '',
      },
      ...(data.sProfilePhoto && { photo: data.sProfilePhoto }),
    })
  }
  const createAddHandler = (status: string, message: string) => (call: Call) => {
    const owner = call.me.iUserId
    const made = {
      id: site.newId(),
      owner,
      status,
      photo: '',
      covers: [],
      rating: 0,
      reviews: 0,
      time: now(),
      package: Number(call.data.iPackageId),
      members: new Set([owner]),
      invited: new Set<number>(),
      asking: new Set<number>(),
      followers: new Set<number>(),
      favourites: new Set<number>(),
      claims: new Map<number, string>(),
    } as unknown as SiteBusiness
    businesses.unshift(made)
    updateBusiness(made, call)
    return { iBusinessId: made.id, message }
  }

  return {
    requests: {
      'vtbusinesspages/form_add_step1': () => ({ bIsCreator: 1, aPackages: packages }),
      'vtbusinesspages/form_add': () => ({ categoryOptions: businessCategories }),
      'vtbusinesspages/add': createAddHandler('published', 'Your business was added.'),
      'vtbusinesspages/add_claim': createAddHandler('unclaimed', 'The business was added. Its owner can claim it now.'),
      'vtbusinesspages/form_edit': withBusiness(business => ({
        categoryOptions: businessCategories,
        aItem: {
          iBusinessId: business.id,
          iCategoryId: business.category,
          iPackageId: business.package,
          sTitle: business.title,
          sShortDesc: business.short,
          sDescription: business.description,
          bIsSearch: business.isHidden ? 0 : 1,
          bIsRequireApproval: business.isClosed ? 1 : 0,
          iSize: business.size,
          aWebAddress: business.contact.web ? [business.contact.web] : [],
          aPhone: [business.contact.phone],
          aFax: business.contact.fax ? [business.contact.fax] : false,
          sEmail: business.contact.email,
          sFacebook: business.contact.facebook,
          sTwitter: business.contact.twitter,
          aLocations: business.places.map(({ title, address, lat, long }) => ({
            sLocationTitle: title,
            sLocation: address,
            fLatitude: lat,
            fLongitude: long,
          })),
        },
      })),
      'vtbusinesspages/edit': withBusiness((business, call) => {
        updateBusiness(business, call)
        return { message: 'Your business was changed.' }
      }),

      'vtbusinesspages/delete_cover': withBusiness(({ covers }, { data }) => {
        for (const id of data.aCoverIds)
          drop(
            covers,
            covers.find(cover => cover.id === Number(id))!,
          )
      }),
      'vtbusinesspages/upload_cover': withBusiness(({ covers }, { files }) => {
        covers.push({ id: site.newId(), url: files[0]!.url })
      }),
    },
  }
}

export default businessForm
