import { onScopeDispose, reactive } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { HttpError, NotSent, type Reply } from '@/global/request/reply'
import { send } from '@/global/request/send'
import { sendFile } from '@/global/file/upload'
import { mayHaveArrived, type Upload, uploadAll } from '@/global/file/upload-all'
import { type Id, isSameId, readText, type Text } from '@/global/request/values'

/**
 * With an id, the picture is on the server. Without one, the member has just added it, and its `state` tells how far the
 * upload has come. If there was no response, it `mayHaveArrived` all the same.
 */
export interface Picture extends Upload {
  src: string
  id?: Id
  /** The title on the server, if the response contains it. */
  title?: Text
  /** Other data about a new picture, which the step `upload` sends along. */
  about?: Record<string, unknown>
  /** The id that a new picture got on the server. Removed once the step `announce` has told others about the picture. */
  unannouncedId?: Id
}

/** Whether the title is the one that the server gives the picture after its upload: the name of its file. */
export function isDefaultTitle(title: Text, src: string): boolean {
  // Empty for a video whose address ends with a slash.
  const name = src.slice(src.lastIndexOf('/') + 1).replace(/\.jpg$/, '')
  return !!name && readText(title).startsWith(name)
}

/** Uploads a picture, for the step `upload`. An empty response counts as success, because some requests return nothing. */
export const sendPicture = (api: string, src: string, data: object): Promise<Reply> =>
  sendFile(api, src, data, { replyNeeds: 'nothing' })

type SendForm = (data: object) => Promise<Reply>

/** The error with which a step has failed. Undefined after a success. */
type StepError = unknown

/** What happens when the form is saved. `reply` is the response to the form's own request, or empty if it has none. */
interface Steps {
  /** Deletes the pictures that the member has removed. `ids` may be empty. */
  deleteRemoved?: (ids: Id[]) => Promise<Reply>
  /** With this, no new pictures are sent if `deleteRemoved` fails. */
  deletesFirst?: true
  /** Loads the pictures on the server. Called before a picture is sent again whose first upload got no response. */
  loadPictures?: (reply: Reply) => Promise<Picture[]>
  /**
   * `loadPictures` returns no titles, by which an upload without a response could be found. So only the number of pictures
   * shows whether it has arrived. After such an upload, the other pictures wait for the next attempt, or else nobody could
   * tell which of them has arrived.
   */
  lacksTitles?: true
  /** Deletes a removed picture whose upload got no response, because it may be on the server. */
  deleteUpload?: (src: string, reply: Reply) => Promise<Reply>
  /** Uploads a new picture. */
  upload: (src: string, reply: Reply, picture: Picture) => Promise<Reply>
  /**
   * Tells the server which new pictures were uploaded. Called only once: when all of them have been uploaded, or when the
   * member leaves the form although some have failed.
   */
  announce?: (ids: Id[], reply: Reply) => Promise<unknown>
}

/**
 * The pictures of a form, which are uploaded one after another when it's saved. If one fails, the form stays open, with
 * an alert and a mark on that picture, and the next save uploads only what is missing.
 *
 *     export default formScreen(({ id }) => {
 *       const photos = new Pictures({
 *         upload: src => sendPicture('event/uploadPhotos', src, { iEventId: id }),
 *         announce: ids => $http2.post('photo/postfeed', { sPhotoIds: ids.join(), sParentType: 'event', iParentId: id }),
 *       })
 *       return {
 *         title: 'Upload Photos',
 *         data: { photos },
 *         fields: [{ name: 'photos', label: 'Photos', kind: 'pictures' }],
 *         pictures: 'photos',
 *       }
 *     })
 */
export class Pictures {
  items: Picture[] = []
  /** The pictures that the server had when the form was loaded. Any other picture there is a new one. */
  private loadedIds: Id[] = []
  /** The pictures that the member has removed, until they're deleted on the server. */
  private removedIds: Id[] = []
  /** New pictures that were removed after an upload without a response. They may be among the server's new ones. */
  private removedUploads: Picture[] = []
  /** The other fields of the form as they were last saved, as JSON, and the response to that. */
  private savedForm?: { data: string; reply: Reply }
  private saving?: Promise<unknown>

  constructor(private readonly steps: Steps) {
    const self = reactive(this) as this
    // If some pictures have failed, those that have arrived are announced when the member leaves the form.
    onScopeDispose(async () => {
      await self.saving?.catch(() => {})
      await self.announceUploads()
    }, true)
    return self
  }

  /** What the form stores until it's saved, and compares to find out whether the member has changed the pictures. */
  toJSON(): unknown {
    const items = this.items.map(item => (isAddedHere(item) ? item : { id: item.id }))
    return this.savedForm ? [items, this.removedIds, this.savedForm] : [items, this.removedIds]
  }

  /** To be called after each load. Shows the loaded pictures, unless the member has added or removed some in the form. */
  showLoaded(loaded: Picture[]): void {
    markArrivedUploads([...this.items, ...this.removedUploads], this.loadedIds, loaded)
    // The server might refuse to delete a picture that it no longer has.
    this.removedIds = this.removedIds.filter(id => loaded.some(picture => isSameId(picture.id, id)))
    if (this.removedIds.length || this.items.some(isUnsent)) return
    this.items = loaded
    this.loadedIds = loaded.map(({ id }) => id)
    this.removedUploads = []
  }

  /** Restores the changes of a form that was closed. New pictures may be missing if the app was restarted since. */
  restoreStored([items, removedIds, savedForm]: [Picture[], Id[], typeof this.savedForm?]): void {
    this.savedForm = savedForm
    // New pictures whose files are gone no longer have a `src`.
    const usable = items.filter(item => !isAddedHere(item) || item.src)
    const hasLoaded = this.items.length > 0
    // `this.items` were loaded after the form had closed, so some of its last uploads may be among them.
    markArrivedUploads(usable, [...usable.map(({ id }) => id), ...removedIds], this.items)
    for (const id of removedIds) {
      const index = this.items.findIndex(item => isSameId(item.id, id))
      if (index >= 0) this.remove(index)
    }
    // No upload is shown as failed any more. But `interrupted` tells the next attempt that the picture may have arrived, also if
    // the app has ended during the upload.
    for (const item of usable.filter(isUnsent)) {
      const { src, about, state } = item
      const isUnsure = mayHaveArrived(item) || state === 'sending'
      this.items.push({ src, about, state: isUnsure ? 'interrupted' : undefined })
    }
    // Forms that load the server's pictures show the sent ones already. In other forms, they would seem to be lost. But once
    // nothing else is left to save, the form begins anew.
    const sentPictures = usable.filter(({ state }) => state === 'sent')
    const isUnfinished = !!savedForm || items.some(isUnsent)
    if (!hasLoaded && isUnfinished)
      this.items.unshift(...sentPictures.map(({ src, about, state }) => ({ src, about, state })))
  }

  /** Whether the server has saved the other fields of the form. */
  get isFormSaved(): boolean {
    return !!this.savedForm
  }

  /** Whether the member has added pictures. */
  get hasNew(): boolean {
    return this.items.some(isAddedHere)
  }

  add(src: string, about?: Picture['about']): void {
    this.items.push({ src, about })
  }

  /** On the server, `saveWithForm` deletes the picture. One whose upload got no response is deleted there at once. */
  remove(index: number): void {
    const [item] = this.items.splice(index, 1) as [Picture]
    if (item.id !== undefined) this.removedIds = [...this.removedIds, item.id]
    const { deleteUpload } = this.steps
    if (!mayHaveArrived(item)) return
    if (!deleteUpload) this.removedUploads.push(item)
    else {
      // This doesn't wait for `saveWithForm`, because others may see the picture already. "remove" isn't sent: `request`
      // calls the API itself.
      void send('remove', undefined, {
        request: () => deleteUpload(item.src, this.savedForm?.reply ?? {}),
        toast: false,
        undo: () => void this.items.push(item),
      })
    }
  }

  /**
   * Sends the other fields of the form with `sendForm`, if it has any, and then carries out the steps. Another attempt to
   * save skips `sendForm` if those fields haven't changed.
   */
  saveWithForm(data: object, sendForm?: SendForm): Promise<Reply> {
    const saving = this.runSaveSteps(data, sendForm)
    this.saving = saving
    return saving
  }

  private async runSaveSteps(data: object, sendForm?: SendForm): Promise<Reply> {
    if (sendForm) {
      const text = JSON.stringify(data)
      if (this.savedForm?.data !== text) this.savedForm = { data: text, reply: await sendForm(data) }
    }
    const reply = this.savedForm?.reply ?? {}
    const deleteError = await this.deleteRemoved()
    if (deleteError && this.steps.deletesFirst) throw deleteError
    const uploadError = await this.uploadMissing(reply)
    const error = deleteError ?? uploadError
    if (error) throw error
    await this.announceUploads()
    return {}
  }

  /** Deletes the removed pictures on the server. Returns the error, if any. */
  private async deleteRemoved(): Promise<StepError> {
    const ids = this.removedIds
    try {
      await this.steps.deleteRemoved?.(ids)
      // The member may have removed others meanwhile.
      this.removedIds = this.removedIds.filter(id => !ids.includes(id))
    } catch (error) {
      return error
    }
  }

  /** Uploads the new pictures that the server doesn't have yet. Returns an error if any of them is still missing. */
  private async uploadMissing(reply: Reply): Promise<StepError> {
    const { lacksTitles, upload } = this.steps
    const searchError = await this.checkUnansweredUploads(reply)
    // After a failed search, some pictures may be on the server, and must not be uploaded twice.
    const missing = this.items.filter(item => isAddedHere(item) && !mayHaveArrived(item))
    const uploadError = await uploadAll(missing, async picture => {
      // After another upload, nobody could tell which of the two has arrived.
      if (lacksTitles && this.items.some(mayHaveArrived)) throw new NotSent()
      const { iPhotoId } = await upload(picture.src, reply, picture)
      picture.unannouncedId = iPhotoId
    })
    return uploadError ?? searchError
  }

  /**
   * Finds out whether the uploads without a response have arrived. After that, each picture is either `sent` or `failed`.
   * Returns the error if the server can't tell.
   */
  private async checkUnansweredUploads(reply: Reply): Promise<StepError> {
    const unsure = this.items.filter(mayHaveArrived)
    if (!unsure.length) return
    try {
      const loaded = await this.steps.loadPictures?.(reply)
      markArrivedUploads([...this.items, ...this.removedUploads], this.loadedIds, loaded ?? [])
      for (const picture of unsure.filter(mayHaveArrived)) picture.state = 'failed'
    } catch (error) {
      return error
    }
  }

  private async announceUploads(): Promise<void> {
    const ids = this.items.flatMap(({ unannouncedId }) => (unannouncedId ? [unannouncedId] : []))
    if (!ids.length) return
    for (const item of this.items) item.unannouncedId = undefined
    const warn = (error: unknown) => {
      if (error instanceof HttpError) void $modal.alert(t('Your photos have arrived, but may be missing in the feed.'))
    }
    await this.steps.announce?.(ids, this.savedForm?.reply ?? {}).catch(warn)
  }
}

/** Also true after the upload, until the pictures are loaded again. */
const isAddedHere = ({ id }: Picture) => id === undefined
const isUnsent = (picture: Picture) => isAddedHere(picture) && picture.state !== 'sent'

/**
 * Marks uploads without a response as sent if they're among the pictures that were `loaded` from the server. They're
 * found by their file names, which become their titles. If the server sends no titles, it must have exactly as many new
 * pictures as were uploaded. `knownIds` are those of the old pictures.
 */
function markArrivedUploads(pictures: Picture[], knownIds: Id[], loaded: Picture[]) {
  const newOnServer = loaded.filter(({ id }) => !knownIds.some(knownId => isSameId(knownId, id)))
  const uploads = pictures.filter(isAddedHere).filter(picture => picture.state === 'sent' || mayHaveArrived(picture))
  const hasTitles = newOnServer.some(({ title }) => title)
  const haveAllArrived = !hasTitles && newOnServer.length === uploads.length
  for (const upload of uploads.filter(mayHaveArrived)) {
    const found = newOnServer.find(({ title }) => isDefaultTitle(title, upload.src))
    if (!found && !haveAllArrived) continue
    upload.state = 'sent'
    upload.unannouncedId = found?.id
  }
}
