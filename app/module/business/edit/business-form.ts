import { isSet, readInteger, readList, readText, readTexts } from '@/global/request/values'
import type { Field, Values } from '@/global/base/form/form-settings'
import type { English } from '@/global/language/language'
import { toDataUrl } from '@/global/file/camera'
import { completeUrl, toTypedText, unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { readPlace, toPlaceFields } from '@/global/base/form/place'

function readFormValues(item: Record<string, any>): Values {
  const [place] = readList(item.aLocations)
  const readFirst = (texts: unknown) => readTexts(texts)[0] ?? ''
  return {
    sTitle: unescapeHTML(item.sTitle),
    iCategoryId: item.iCategoryId ?? '',
    sShortDesc: toTypedText(item.sShortDesc),
    sDescription: toTypedText(item.sDescription),
    bIsSearch: isSet(item.bIsSearch) ? 1 : 0,
    aLocation: place && readPlace(place.sLocation, place.fLatitude, place.fLongitude),
    bIsRequireApproval: isSet(item.bIsRequireApproval) ? 1 : 0,
    iSize: readInteger(item.iSize) || null,
    sPhone: readFirst(item.aPhone),
    sFax: readFirst(item.aFax),
    sEmail: readText(item.sEmail),
    sWebAddress: readFirst(item.aWebAddress),
    sFacebook: readText(item.sFacebook),
    sTwitter: readText(item.sTwitter),
    iPackageId: item.iPackageId ?? '',
  }
}

const getTextField = <N extends string>(name: N, label: English, more: Partial<Field<N>>): Field<N> => ({
  name,
  label,
  placeholder: label,
  ...more,
})

/**
 * The form that adds or edits a business page. A new page is either the member's own (`sPurpose` is "personal"), or it's for
 * the owner of the business, who can then claim it ("claim").
 */
export default formScreen(({ iBusinessId, sPurpose, iPackageId }) => {
  const isClaim = sPurpose === 'claim'
  const isPersonal = sPurpose === 'personal'
  const addApi = isClaim ? 'vtbusinesspages/add_claim' : 'vtbusinesspages/add'
  // A page to be claimed has fewer fields. Its owner can fill in the rest later.
  const show = !isClaim
  return {
    title: iBusinessId ? 'Edit Business' : 'Add New Business',
    // For a page to be claimed, the form is loaded without the package, which is sent only when the page is saved.
    load: iBusinessId
      ? { api: 'vtbusinesspages/form_edit', data: { iBusinessId } }
      : { api: 'vtbusinesspages/form_add', data: { iPackageId: isPersonal ? iPackageId : 0 } },
    data: iBusinessId ? { iBusinessId } : { iPackageId, bIsSearch: 1, bIsRequireApproval: 0, iSize: 1 },
    fill: ({ aItem }) => (iBusinessId ? readFormValues(aItem) : undefined),
    fields: (_data, { categoryOptions }) => [
      getTextField('sTitle', 'Business Name', {
        hasAsterisk: true,
        required: "Business Name is required and can't be empty",
      }),
      {
        name: 'iCategoryId',
        label: 'Category',
        hasAsterisk: true,
        options: categoryOptions,
        // Shown even if the site sends no options, because the field is required.
        show: true,
        validate: id => !Number(id) && 'Category is required',
      },
      getTextField('sShortDesc', 'Short Description', {
        kind: 'markup',
        hasAsterisk: true,
        required: "Short Description is required and can't be empty",
        inputProps: { rows: 2 },
      }),
      getTextField('sDescription', 'Description', { kind: 'markup' }),
      { name: 'bIsSearch', label: 'Include in search results', kind: 'tick' },
      { name: 'aLocation', label: 'Location', placeholder: 'Location', kind: 'place', show },
      { name: 'bIsRequireApproval', label: 'New members must be approved', kind: 'tick', show },
      getTextField('iSize', 'Size', {
        kind: 'number',
        validate: size => size !== null && Number(size) <= 0 && 'Size is at least 1',
        show,
      }),
      getTextField('sPhone', 'Phone', { kind: 'phone', half: true, show }),
      getTextField('sFax', 'Fax', { kind: 'phone', half: true, show }),
      getTextField('sEmail', 'Email', {
        kind: 'email',
        hasAsterisk: isPersonal,
        required: isPersonal ? "Email is required and can't be empty" : undefined,
        show,
      }),
      getTextField('sWebAddress', 'Web address', { kind: 'web', show }),
      getTextField('sFacebook', 'Facebook', { half: true, show }),
      getTextField('sTwitter', 'Twitter', { half: true, show }),
      { name: 'sProfilePhoto', label: 'Logo', kind: 'picture' },
    ],
    api: iBusinessId ? 'vtbusinesspages/edit' : addApi,
    // Done here and not in `body`, so that the member sees the completed address.
    beforeSending: data => {
      if (data.sWebAddress) data.sWebAddress = completeUrl(data.sWebAddress)
    },
    body: async ({ aLocation, sProfilePhoto, ...data }) => ({
      ...data,
      ...toPlaceFields(aLocation),
      sProfilePhoto: await toDataUrl(sProfilePhoto),
    }),
  }
})
