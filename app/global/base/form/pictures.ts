import { onScopeDispose, reactive } from 'vue'
import { t } from '@/global/language/language'
import { headers } from '@/global/request/http'
import { isRefused, type Reply } from '@/global/request/reply'
import { type Upload, uploadAll } from '@/global/request/upload'
import type { Id } from '../item/values'

/** A tile: on the site already, under its id, or picked to be sent there. */
export interface Picture extends Upload {
  src: string
  id?: Id
  /** Whatever else its form knows of a new one. */
  about?: Record<string, unknown>
}

interface Steps {
  /** Sends what else the form holds. That goes first, and once as long as it stays the same. */
  form?: (data: any) => Promise<Reply>
  /** Takes away those whose tiles were removed, by their ids. There may be none. */
  drop?: (ids: Id[]) => Promise<Reply>
  /** Nothing new is sent as long as these can't be taken away. */
  dropsFirst?: true
  /** Sends a new one. `reply` is what the site has said to the form. */
  add: (src: string, reply: Reply, picture: Picture) => Promise<Reply>
  /** Said when one gets lost on its way. */
  failText?: string
  /** Told once which new ones have arrived: when none is missing, or when the member leaves without the rest. */
  announce?: (ids: Id[], reply: Reply) => Promise<unknown>
}

/**
 * The pictures of a form, sent one after another with its save. When one gets lost the form stays open, with an alert
 * and a mark on the tile, and the next save sends only what is missing.
 *
 *     export default formScreen(({ id }) => {
 *       const photos = new Pictures({
 *         add: src => $http.upload('event/uploadPhotos', src, { iEventId: id }),
 *         announce: ids => $http.post('photo/postfeed', { sPhotoIds: ids.join(), sParentType: 'event', iParentId: id }),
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
  private taken?: { data: string; reply: Reply }
  private run?: Promise<unknown>
  private isLeft = false
  private isAnnounced = false
  private readonly token = headers.token

  constructor(private readonly steps: Steps) {
    const self = reactive(this) as this
    this.save = this.save.bind(self)
    onScopeDispose(async () => {
      self.isLeft = true
      await self.run?.catch(() => {})
      await self.announce()
    }, true)
    return self
  }

  /** What a form that holds them has to lose. */
  toJSON(): unknown {
    return [this.items, this.removal.ids]
  }

  /** The site has taken the form. */
  get isTaken(): boolean {
    return !!this.taken
  }

  add(src: string, about?: Picture['about']): void {
    this.items.push({ src, about })
  }

  remove(index: number): void {
    const [{ id }] = this.items.splice(index, 1) as [Picture]
    if (id === undefined) return
    // Those before are gone already.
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
    const { form, drop, dropsFirst, add, failText } = this.steps
    const text = form && JSON.stringify(data)
    if (form && this.taken?.data !== text) {
      const reply = await form(data)
      if (isRefused(reply)) return reply
      this.taken = { data: text!, reply }
    }
    const reply = this.taken?.reply ?? {}
    const isOver = () => this.isLeft
    const kept =
      drop && (await uploadAll([this.removal], ({ ids }) => drop(ids), isOver, t('Can not load data from server')))
    if (kept && dropsFirst) return kept
    const items = this.items.filter(({ id }) => id === undefined)
    const lost = await uploadAll(items, item => add(item.src, reply, item), isOver, failText)
    const failed = kept ?? lost
    if (failed) return failed
    await this.announce()
    return {}
  }

  private async announce(): Promise<void> {
    const ids = this.items.flatMap(({ state, reply }) => (state === 'sent' && reply?.iPhotoId) || [])
    if (!ids.length || this.isAnnounced || this.token !== headers.token) return
    this.isAnnounced = true
    await this.steps.announce?.(ids, this.taken?.reply ?? {}).catch(console.warn)
  }
}
