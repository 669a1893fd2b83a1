import { BaseController } from '@/global/base/base-controller'
import type { Picture } from '@/global/base/form/pictures'
import { visibleDataOutdated } from '@/global/request/changes'
import { renewRecords } from '@/global/request/records'
import { Cancelled, type Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { type Id, isSameId, readList } from '@/global/request/values'
import { sendFile } from '@/global/file/upload'
import { mayHaveArrived, uploadAll } from '@/global/file/upload-all'
import { deleteUpload, findUpload } from '@/module/photo/find-uploaded'
import { Photo, type PhotoParent } from '@/module/photo/photo'

interface ListingPicture extends Picture {
  isRemoving?: boolean
  isMainPhoto?: boolean
}

const toPicture = (row: object): ListingPicture => {
  const photo = Photo.from(row)
  return { id: photo.getId(), src: photo.getImageSrc(), isMainPhoto: photo.isMainPhoto() }
}

/** The photos of a listing in its forms. Each is uploaded as soon as it's picked, and not when the form is saved. */
export class ListingPhotos extends BaseController {
  items: ListingPicture[] = []
  /** The last upload that `add` has started. Resolves to undefined if it has failed. */
  private upload?: Promise<Reply | undefined>

  constructor(private readonly iListingId: Id) {
    super()
  }
  private get parent(): PhotoParent {
    return { iParentId: this.iListingId, sParentType: 'classified' }
  }

  /** Shows the photos that the site sends. Known ones are updated in place, because the member may be removing one. */
  showLoaded(photos: unknown): void {
    this.items = renewRecords(this.items, readList(photos).map(toPicture), ({ id }) => id)
  }

  /** Returns the selected photo's id, or that of the main photo on the site if the selected one was deleted. */
  getMainPhotoId(selectedId?: Id): Id | false {
    const photos = this.getKept()
    const selected = photos.find(({ id }) => isSameId(id, selectedId))
    const mainPhoto = selected ?? photos.find(({ isMainPhoto }) => isMainPhoto)
    return mainPhoto?.id ?? false
  }

  /** While this is true, the form counts as being sent, so no other form takes over its photos. */
  get isUploading(): boolean {
    return this.isProcessing
  }

  /** What is stored of the form: the photos that the site doesn't have yet. */
  toJSON(): unknown {
    const missing = this.getKept().filter(({ id, state }) => id === undefined && state !== 'sent')
    // If the phone ends the app during the upload, nobody knows which of these photos have arrived.
    return missing.map(item => (item.state === 'failed' ? item : { ...item, state: 'interrupted' }))
  }
  /** Restores the stored photos in a new form. Those without `src` are left out, because their files are gone. */
  restoreStored(stored: Picture[]): void {
    this.items.push(...stored.filter(({ src }) => src))
  }

  /** Uploads the photo at once, or after those that are being uploaded. */
  add(src: string): void {
    this.items.push({ src })
    const request = () => this.uploadPhotos(this.getUnsent())
    if (!this.isProcessing) this.upload = this.send('classified/upload', undefined, { request })
  }
  /**
   * Yields the photos that were never sent, one after the other. Photos that the member adds meanwhile belong to the same
   * upload.
   */
  private *getUnsent(): Iterable<Picture> {
    const findUnsent = () => this.items.find(({ state }) => !state)
    for (let item = findUnsent(); item; item = findUnsent()) yield item
  }

  /** The photos without those that are being removed. */
  private getKept(): ListingPicture[] {
    return this.items.filter(({ isRemoving }) => !isRemoving)
  }

  /** Called when the member saves the form. Uploads the missing photos: `uploadAll` skips those that were sent. */
  async saveWithForm(): Promise<Reply> {
    // If a photo was still being read at the tap on "Save", its upload has just begun. If that fails, the member has already
    // read why, and the form stays open.
    if (this.isProcessing && !(await this.upload)) throw new Cancelled()
    return this.uploadPhotos(this.getKept())
  }
  private async uploadPhotos(items: Iterable<Picture>): Promise<Reply> {
    const error = await uploadAll(items, this.uploadPhoto).catch(this.cancelWaiting)
    if (error) throw error
    return {}
  }
  /** If the member cancels an upload, this also cancels those that are waiting, so that the next `add` doesn't send them. */
  private cancelWaiting(error: unknown): never {
    for (const item of this.items) if (item.id === undefined) item.state ??= 'interrupted'
    throw error
  }

  /** If an earlier upload got no response (`isUnsure`), the photo is sent only if the site doesn't have it. */
  private async uploadPhoto(item: Picture, isUnsure: boolean): Promise<void> {
    const { iListingId } = this
    const arrived = isUnsure ? await findUpload(item.src, this.parent) : undefined
    const { id, src } = arrived ?? toPicture(await sendFile('classified/upload', item.src, { iListingId }))
    // If the response lacks the photo's address, the picture from the phone stays visible.
    Object.assign(item, { id, src: src || item.src })
  }

  /** Deletes a photo from the form and from the site. Returns false if that failed or the member cancelled it. */
  async remove(index: number, options: SendOptions = {}): Promise<boolean> {
    const item = this.items[index]!
    const dropItem = () => void (this.items = this.items.filter(other => other !== item))
    const mayBeOnSite = item.id !== undefined || mayHaveArrived(item)
    // `onSuccess` runs before `isRemoving` ends. After that, the next form would restore the photo.
    if (!mayBeOnSite) {
      dropItem()
      return true
    }
    const reply = await this.deleteOnSite(item, { ...options, onSuccess: dropItem })
    // The site may have refused because the photo was already deleted on another device. So the form is reloaded.
    if (!reply) visibleDataOutdated.emit()
    return !!reply
  }

  private deleteOnSite(item: Picture, options: SendOptions): Promise<Reply | undefined> {
    const { iListingId, parent } = this
    // After an upload without a response, the photo's id isn't known yet.
    const request = item.id === undefined ? () => deleteUpload(item.src, parent) : undefined
    const data = { iPhotoId: item.id, iListingId }
    const allOptions: SendOptions = { record: item, busyField: 'isRemoving', request, toast: false, ...options }
    return this.send('classified/photo_delete', data, allOptions)
  }
}
