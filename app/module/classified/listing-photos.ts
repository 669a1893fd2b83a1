import { BaseController } from '@/global/base/base-controller'
import type { Picture } from '@/global/base/form/pictures'
import { type Id, readList } from '@/global/request/values'
import type { Reply } from '@/global/request/reply'
import type { SendOptions } from '@/global/request/send'
import { sendFile, uploadAll } from '@/global/file/upload'
import { deleteIfUploaded, findUploaded } from '@/module/photo/find-sent'
import { Photo, type PhotoParent } from '@/module/photo/photo'

const toPicture = (row: object): Picture => {
  const photo = Photo.from(row)
  return { id: photo.getId(), src: photo.getImageSrc() }
}

/** The photos of a listing where they're changed. Each is sent at once, not together with the form that shows them. */
export class ListingPhotos extends BaseController {
  items: (Picture & { isProcessing?: boolean })[] = []

  constructor(private readonly iListingId: Id) {
    super()
  }
  private get parent(): PhotoParent {
    return { iParentId: this.iListingId, sParentType: 'classified' }
  }

  show(photos: unknown): void {
    this.items = readList(photos).map(toPicture)
  }

  /** For the next form: those that "Save" has yet to send. The others are there, or on their way. */
  toJSON(): unknown {
    const isCancelled = ({ id, state }: Picture) => id === undefined && !state && !this.isProcessing
    return this.getKept().filter(item => item.state === 'failed' || isCancelled(item))
  }
  /** After the end of the app a file of the device is missing. */
  putBack(failed: Picture[]): void {
    this.items.push(...failed.filter(({ src }) => src))
  }

  /** Photos that are picked while others are being sent are sent after them. */
  add(src: string): void {
    this.items.push({ src })
    void this.send('classified/upload', undefined, { via: () => this.sendAll(this.getNew()) })
  }
  private *getNew(): Iterable<Picture> {
    const findNew = () => this.items.find(({ state, mayHaveArrived }) => !state && !mayHaveArrived)
    for (let item = findNew(); item; item = findNew()) yield item
  }

  /** Those that the member isn't just taking away. */
  private getKept(): Picture[] {
    return this.items.filter(({ isProcessing }) => !isProcessing)
  }

  /** Sends whatever has yet to arrive. */
  upload(): Promise<Reply> {
    return this.sendAll(this.getKept())
  }
  private async sendAll(items: Iterable<Picture>): Promise<Reply> {
    const failed = await uploadAll(items, this.uploadOne)
    if (failed) throw failed
    return {}
  }

  private async uploadOne(item: Picture): Promise<Reply> {
    const { iListingId } = this
    const { id, src } =
      (await findUploaded(item, this.parent)) ??
      toPicture(await sendFile('classified/upload', item.src, { iListingId }))
    Object.assign(item, { id, src: src || item.src })
    return {}
  }

  /** Answers whether the photo is gone. */
  async remove(index: number, options: SendOptions = { toast: false }): Promise<boolean> {
    const item = this.items[index]!
    const { id: iPhotoId, mayHaveArrived } = item
    const isNew = iPhotoId === undefined
    const data = { iPhotoId, iListingId: this.iListingId }
    const via = isNew ? () => deleteIfUploaded(item, this.parent) : undefined
    const isGone =
      (isNew && !mayHaveArrived) || !!(await this.send('classified/photo_delete', data, { on: item, via, ...options }))
    if (isGone) this.items = this.items.filter(other => other !== item)
    return isGone
  }
}
