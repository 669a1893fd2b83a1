import { openForm } from '@/global/base/form/open-form'
import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { $viewer } from '@/global/session/viewer'
import { ensureMarkup, toMarkup, unescapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { readProfilePicture } from '@/module/user/edit/read-profile-picture'
import { type Photo, photoDeleted } from '../photo'

/** The actions in a photo's menu. */
export class PhotoActions extends ItemController<Photo> {
  override getActions(): ItemAction[] {
    const { item } = this
    /** The photo's id and type. */
    const data = item.getReference()
    return [
      { text: 'Edit Photo', run: this.onItemEdit, show: item.canEdit() },
      this.deletion({
        text: 'Delete Photo',
        api: 'photo/delete',
        data,
        ask: 'Do you want to delete this photo?',
        onSuccess: () => photoDeleted.emit(item.getId()),
        show: item.canDelete(),
      }),
      {
        text: 'Make Profile Photo',
        api: 'photo/setprofile',
        data,
        ask: 'Do you want to make this photo your profile picture?',
        onSuccess: reply =>
          $viewer.update({
            // If the site returns no new versions of the picture, the photo itself is shown.
            imgIcon: item.sPhotoUrl || item.sFullPhotoUrl,
            sProfilePhotoUrl: item.sFullPhotoUrl,
            ...readProfilePicture(reply),
          }),
      },
      { text: 'Report this photo', run: this.onItemReport, show: !item.isOwner() },
    ]
  }

  onItemEdit(): Promise<void> {
    const { item } = this
    return openForm({
      heading: 'Edit Photo',
      button: 'Save',
      api: 'photo/edit',
      isEdit: true,
      data: {
        iPhotoId: item.getId(),
        ...item.getReference(),
        sTitle: unescapeHTML(item.getTitle()),
        sDescription: item.getDescription(),
      },
      fields: [
        {
          name: 'sTitle',
          label: 'Title',
          placeholder: 'Title',
          validate: title => isEmpty(title) && 'Please provide title for this photo',
        },
        {
          name: 'sDescription',
          label: 'Description',
          placeholder: 'Description',
          kind: 'markup',
        },
      ],
      sendOptions: { toast: 'Your changes have been saved' },
      onSuccess: (_reply, { sTitle, sDescription }) =>
        item.merge({ sTitle: toMarkup(sTitle), sDescription: ensureMarkup(sDescription) }),
    })
  }
}
