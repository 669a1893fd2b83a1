import dayjs, { type Dayjs } from 'dayjs'
import { type Field, readOptions, type Values } from '@/global/base/form/form-settings'
import { isSet, readInteger, readList, readText } from '@/global/request/values'
import type { English } from '@/global/language/language'
import type { Reply } from '@/global/request/reply'
import { toDateTime, unixFormat } from '@/global/text/dates'
import { unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { readPlace, toPlaceFields } from '@/global/base/form/place'

const getEndValues = (time: Dayjs) => ({ end_date: time.format('YYYY-MM-DD'), end_time: time.format('HH:mm:00') })

/** Returns an error if the end is in the past. The stored end is allowed, so ended listings can still be edited. */
function getEndError(time: unknown, { end_date }: Values, storedEnd: unknown) {
  // In this format, the texts can be compared like times.
  const format = 'YYYY-MM-DD HH:mm'
  const end = toDateTime(end_date, time)
  const isPast = end <= dayjs().format(format)
  const isChanged = end !== unixFormat(storedEnd, format)
  return isPast && isChanged && 'Please pick an end that is still to come.'
}

function readFormValues({ auth, ...listing }: Reply): object {
  const end = readInteger(listing.iEndDate)
  return {
    sTitle: unescapeHTML(listing.sTitle),
    iCategoryId: listing.iCategoryId,
    sShortDescription: readText(listing.sShortDesc),
    sDescription: readText(listing.sDesc),
    sAboutUs: readText(listing.sAboutUs),
    sPrice: parseFloat(readText(listing.fPrice) || '0'),
    sCurrencyId: listing.sCurrency,
    aLocation: readPlace(listing.sLocation, listing.sLat, listing.sLong),
    bIsEnd: end ? 1 : 0,
    // Without an end, the current time isn't filled in here: it would differ after each reload, as if others had changed it.
    ...(end && getEndValues(dayjs(end * 1000))),
    sAuthView: auth?.view,
  }
}

const getTextField = (name: string, label: English, required: English, kind?: 'markup') =>
  ({ name, label, placeholder: label, kind, required }) satisfies Field

/** A field that begins with the first of the site's options. If there are none, it isn't sent. */
const getChoiceField = (name: string, label: English, options: any) =>
  ({ name, label, placeholder: label, options, initial: readOptions(options)[0]?.value }) satisfies Field

/** The form that adds or edits a listing. */
export default formScreen(({ id }) => ({
  title: id ? 'Edit Listing' : 'Post New Listing',
  load: id
    ? { api: 'vtlisting/formedit', data: { iListingId: id }, replyNeeds: 'aItem' }
    : { api: 'vtlisting/formadd' },
  data: id ? { iListingId: id } : {},
  fill: ({ aItem }) => (id ? readFormValues(aItem) : undefined),
  fields: ({ bIsEnd }, { aItem, categoryOptions, currencyOptions, viewOptions }) => [
    getTextField('sTitle', 'Title', "Title is required and can't be empty"),
    getChoiceField('iCategoryId', 'Category', categoryOptions),
    getTextField(
      'sShortDescription',
      'Short Description',
      "Short Description is required and can't be empty",
      'markup',
    ),
    getTextField('sDescription', 'Description', "Description is required and can't be empty", 'markup'),
    getTextField('sAboutUs', 'About Us', "About Us is required and can't be empty", 'markup'),
    {
      name: 'sPrice',
      label: 'Price',
      placeholder: 'Price',
      kind: 'number',
      required: 'Price is required and is numeric',
      // A negative price is refused only when a listing is edited.
      validate: price => !!id && !(price >= 0) && 'Price is required and is numeric',
      half: true,
    },
    {
      name: 'sCurrencyId',
      label: 'Currency',
      placeholder: 'Currency',
      options: currencyOptions,
      initial: readList(currencyOptions).find(({ is_default }) => isSet(is_default))?.id,
      half: true,
    },
    { name: 'aLocation', label: 'Location', placeholder: 'Location', kind: 'place' },
    {
      name: 'bIsEnd',
      label: 'End Date',
      kind: 'list',
      options: [
        ['0', 'No End Date'],
        ['1', 'End this listing on a specific date'],
      ],
      initial: 0,
      onChange(listing) {
        if (!listing.end_date) Object.assign(listing, getEndValues(dayjs()))
      },
    },
    {
      name: 'end_date',
      label: 'Date',
      kind: 'date',
      initial: getEndValues(dayjs()).end_date,
      show: bIsEnd,
      half: true,
    },
    {
      name: 'end_time',
      label: 'Time',
      kind: 'time',
      initial: getEndValues(dayjs()).end_time,
      show: bIsEnd,
      validate: (time, listing) => getEndError(time, listing, aItem?.iEndDate),
      half: true,
    },
    { ...getChoiceField('sAuthView', 'View Privacy', viewOptions), isPrivacy: true },
  ],
  api: id ? 'vtlisting/edit' : 'vtlisting/add',
  // The end is always sent. `bIsEnd` tells the site whether it applies.
  body: ({ aLocation, ...listing }) => ({
    ...getEndValues(dayjs()),
    ...listing,
    ...toPlaceFields(aLocation, 'sLocation'),
  }),
  next: id ? undefined : '#/app/listings/my',
}))
