import { type Next, type Option, readOptions, type SavedForm } from '@/global/base/form/form-settings'
import { isSet, readInteger } from '@/global/request/values'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Reply } from '@/global/request/reply'
import { SITE_MESSAGE } from '@/global/request/send'
import { toTypedText, unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { Classified } from './classified'
import { ListingPhotos } from './listing-photos'
import MainPhoto from './main-photo.vue'
import { getSiteFields } from './site-fields'

function readFormValues(reply: Reply, iListingId: string): object {
  const listing = Classified.from({ iListingId }, reply)
  // The price and the location. The site decides how these fields are named.
  const siteValues = Object.fromEntries(getSiteFields(reply).map(({ name, value }) => [name, value]))
  return {
    iListingId: listing.getId(),
    sTitle: unescapeHTML(listing.getTitle()),
    iCategoryId: listing.getCategoryId(),
    sBody: toTypedText(listing.getBody()),
    sViewPrivacy: listing.getPrivacy(),
    sCommentPrivacy: listing.getCommentPrivacy(),
    ...siteValues,
  }
}

/** Returns the first category's id as a number, or an empty text if there are no categories. */
function getFirstCategory(options: Option[]): number | '' {
  const [first] = readOptions(options)
  return first ? readInteger(first.value) : ''
}

/** Called after a listing was posted. Returns the address of the form that adds photos, if the member wants to add some. */
async function offerPhotos({ iListingId, message }: Reply, form: SavedForm): Promise<Next> {
  const canAddPhotos = iListingId && isSet(form.reply.permissions?.bCanUploadPhoto)
  if (!canAddPhotos) {
    void $modal.toast(message || t('Your listing was successfully published'))
    return form.goBack()
  }
  const question = t('Your listing was successfully published. Would you like to add some photos to it?')
  const wantsPhotos = (await $modal.confirm(question, 'Listing Posted', ['Add Photos', 'Skip'])) === 1
  if (wantsPhotos) return toAddress('classified', iListingId, 'add-photos')
  form.goBack()
}

/** The form that adds or edits a listing. */
export default formScreen(({ id }) => {
  const photos = new ListingPhotos(id)
  return {
    title: id ? 'Edit Classified Listing' : 'Post New Listing',
    load: id ? { api: 'classified/form_edit', data: { iListingId: id } } : { api: 'classified/form_create' },
    fill(reply) {
      if (!id) return
      photos.showLoaded(reply.aPhotos)
      return readFormValues(reply, id)
    },
    fields: (_data, reply) => [
      {
        name: 'sTitle',
        label: 'Title',
        placeholder: 'Title',
        required: "Listing Title is required and can't be empty",
      },
      {
        name: 'iCategoryId',
        label: 'Category',
        placeholder: 'Category',
        options: reply.category_options,
        initial: getFirstCategory(reply.category_options),
      },
      {
        name: 'sBody',
        label: 'Description',
        placeholder: 'Description',
        kind: 'markup',
        required: "Description is required and can't be empty",
      },
      ...getSiteFields(reply),
      { name: 'sViewPrivacy', label: 'Privacy', options: reply.view_options, isPrivacy: true },
      { name: 'sCommentPrivacy', label: 'Comment Privacy', options: reply.comment_options, isPrivacy: true },
      id
        ? {
            name: 'iMainPhotoId',
            label: 'Tap a photo to set as Main Photo',
            kind: MainPhoto,
            inputProps: { photos },
            show: photos.items.length,
          }
        : { name: 'photoPath', label: 'Main Photo', kind: 'picture' },
    ],
    api: id ? 'classified/update' : 'classified/create',
    body: data => (id ? { ...data, iMainPhotoId: photos.getMainPhotoId(data.iMainPhotoId) } : data),
    file: 'photoPath',
    // For a new listing, `offerPhotos` shows the message.
    sendOptions: { toast: id ? SITE_MESSAGE : false },
    next: id ? undefined : offerPhotos,
  }
})
