import { onScopeDispose, reactive } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { headers } from '@/global/request/http2'
import { NotSent, type Reply, Unanswered } from '@/global/request/reply'
import { send } from '@/global/request/send'
import { sendFile, type Upload, uploadAll } from '@/global/file/upload'
import { type Id, isSameId, readText, type Text } from '@/global/request/values'

/** With an id, the picture is on the site. Without one, the member has just picked it. */
export interface Picture extends Upload {
  src: string
  id?: Id
  /** Its name on the site, for those that show it. */
  title?: Text
  /** More that the form needs to know of a new picture. */
  about?: Record<string, unknown>
}

/** Whether a photo with this title was made of the picture: until somebody names it, the site has the file's name. */
export function isNamedAfter({ src }: Picture, title: Text): boolean {
  // The link of a video may end with a slash.
  const name = src.slice(src.lastIndexOf('/') + 1).replace(/\.jpg$/, '')
  return !!name && readText(title).startsWith(name)
}

/** For a form's `add`. The site may say nothing to a picture, which has arrived all the same. */
export const sendPicture = (api: string, src: string, data: object): Promise<Reply> =>
  sendFile(api, src, data, { needs: false })

interface Steps {
  /** Sends the other fields of the form, before the pictures. Not again, unless the member has changed them since. */
  form?: (data: any) => Promise<Reply>
  /** Deletes pictures that the member has removed. There may be none. */
  drop?: (ids: Id[]) => Promise<Reply>
  /** If they can't be deleted, no new picture is sent. */
  dropsFirst?: true
  /** What the site has by now: a picture that may have arrived is looked for there before it's sent again. */
  read?: (reply: Reply) => Promise<Picture[]>
  /** Deletes a new picture that the member has taken away after no answer had come: it may have arrived. */
  deleteIfUploaded?: (picture: Picture, reply: Reply) => Promise<Reply>
  /** Sends a new picture. `reply` is the site's answer to `form`. */
  add: (src: string, reply: Reply, picture: Picture) => Promise<Reply>
  /**
   * Tells the site which new pictures have arrived. Runs once: when all are there, or when the member leaves without
   * the others.
   */
  announce?: (ids: Id[], reply: Reply) => Promise<unknown>
}

/**
 * The pictures of a form, which are sent one after another when it's saved. If one doesn't arrive, the form stays open,
 * with an alert and a mark on that picture, and the next save sends only what is missing.
 *
 *     export default formScreen(({ id }) => {
 *       const photos = new Pictures({
 *         add: src => sendPicture('event/uploadPhotos', src, { iEventId: id }),
 *         announce: ids => $http2.post('photo/postfeed', { sPhotoIds: ids.join(), sParentType: 'event', iParentId: id }),
 *       })
 *       return {
 *         title: 'Upload Photos',
 *         data: { photos },
 *         fields: [{ name: 'photos', label: 'Photos', kind: 'pictures', check: set => !set.items.length && 'Please add photo(s) to upload.' }],
 *         api: 'event/uploadPhotos',
 *         sending: { via: photos.save },
 *       }
 *     })
 */
export class Pictures {
  items: Picture[] = []
  private removal: Upload & { ids: Id[] } = { ids: [] }
  /** What the site has of the other fields, and its answer. */
  private taken?: { data: string; reply: Reply }
  private run?: Promise<unknown>
  private isAnnounced = false
  private readonly token = headers.token

  constructor(private readonly steps: Steps) {
    const self = reactive(this) as this
    this.save = this.save.bind(self)
    onScopeDispose(async () => {
      await self.run?.catch(() => {})
      await self.announce()
    }, true)
    return self
  }

  /**
   * The form compares this to find out whether the member has changed the pictures, and keeps it. Of those that the site
   * has, the ids are enough.
   */
  toJSON(): unknown {
    const items = this.items.map(item => (item.id === undefined ? item : { id: item.id }))
    const changes = [items, this.removal.ids]
    return this.taken ? [...changes, this.taken] : changes
  }

  /** The pictures that the site has. To be called each time that they come: what the member has changed stays. */
  show(items: Picture[]): void {
    this.findArrived(items)
    const { removal } = this
    const isThere = (id: Id) => items.some(item => isSameId(item.id, id))
    // The site may refuse to delete them once more.
    if (removal.ids.length && !removal.ids.some(isThere)) removal.state = 'sent'
    const isNew = (item: Picture) => item.id === undefined && item.state !== 'sent'
    const isChanged = (removal.ids.length > 0 && removal.state !== 'sent') || this.items.some(isNew)
    if (!isChanged) this.items = items
  }

  /**
   * Those whose answers got lost have arrived if the site has them by name or, where it tells no names, if it has as many
   * more than before.
   */
  private findArrived(items: Picture[], before = this.items, removed = this.removal.ids): void {
    const known = [...before.map(({ id }) => id), ...removed]
    const added = items.filter(({ id }) => !known.some(other => isSameId(other, id)))
    const sent = before.filter(
      ({ id, state, mayHaveArrived }) => id === undefined && (state === 'sent' || mayHaveArrived),
    )
    const areAll = added.length === sent.length && !added.some(({ title }) => title)
    for (const item of sent) {
      const found = added.find(({ title }) => isNamedAfter(item, title))
      if (found) item.reply ??= { iPhotoId: found.id }
      if (found || areAll) item.state = 'sent'
    }
  }

  /** In a new form: what was removed goes again. After the end of the app a file of the device is missing. */
  putBack([items, ids, taken]: [Picture[], Id[], typeof this.taken?]): void {
    this.taken = taken
    const held = items.filter(({ id, src }) => id !== undefined || src)
    this.findArrived(this.items, held, ids)
    for (const id of ids) {
      const index = this.items.findIndex(item => isSameId(item.id, id))
      if (index >= 0) this.remove(index)
    }
    for (const { id, src, about, state, mayHaveArrived } of held)
      if (id === undefined && state !== 'sent') this.items.push({ src, about, mayHaveArrived })
  }

  /** The site has the other fields of the form. */
  get isFormSaved(): boolean {
    return !!this.taken
  }

  add(src: string, about?: Picture['about']): void {
    this.items.push({ src, about })
  }

  remove(index: number): void {
    const [item] = this.items.splice(index, 1) as [Picture]
    const { id, mayHaveArrived } = item
    const { deleteIfUploaded } = this.steps
    if (mayHaveArrived && deleteIfUploaded) {
      // At once: if it's on the site, others see it, whatever becomes of the form.
      const via = () => deleteIfUploaded(item, this.taken?.reply ?? {})
      void send('remove', undefined, { via, toast: false, undo: () => void this.items.push(item) })
    }
    if (id === undefined) return
    // Those of the last removal are deleted already.
    const ids = this.removal.state === 'sent' ? [] : this.removal.ids
    this.removal = { ids: [...ids, id] }
  }

  /** For a form's `sending: { via }`. */
  save(data?: unknown): Promise<Reply> {
    const run = this.send(data)
    this.run = run
    return run
  }

  private async send(data: unknown): Promise<Reply> {
    const { form, drop, dropsFirst, read, add } = this.steps
    const text = form && JSON.stringify(data)
    if (form && this.taken?.data !== text) {
      this.taken = { data: text!, reply: await form(data) }
    }
    const reply = this.taken?.reply ?? {}
    const kept = drop && (await uploadAll([this.removal], ({ ids }) => drop(ids)))
    if (kept && dropsFirst) throw kept
    const items = this.items.filter(({ id }) => id === undefined)
    const isLost = ({ state, mayHaveArrived }: Picture) => mayHaveArrived && state !== 'sent'
    const search = items.some(isLost) ? read?.(reply).then(found => this.findArrived(found)) : undefined
    await search?.catch(() => {})
    const lost = await uploadAll(items, async item => {
      // If nobody knows whether it has arrived, only the others go.
      if (item.mayHaveArrived) await search
      return add(item.src, reply, item)
    })
    const failed = kept ?? lost
    if (failed) throw failed
    await this.announce()
    return {}
  }

  private async announce(): Promise<void> {
    const ids = this.items.flatMap(({ state, reply }) => (state === 'sent' && reply?.iPhotoId) || [])
    if (!ids.length || this.isAnnounced || this.token !== headers.token) return
    this.isAnnounced = true
    const tell = (error: unknown) => {
      const isLost = error instanceof NotSent || error instanceof Unanswered
      if (isLost) void $modal.alert(t('Your photos have arrived, but may be missing in the feed.'))
    }
    await this.steps.announce?.(ids, this.taken?.reply ?? {}).catch(tell)
  }
}
