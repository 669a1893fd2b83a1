import { BaseController } from '@/global/base/base-controller'
import { Loader } from '@/global/base/load/loader'
import type { Id, Text } from '@/global/request/values'
import { $viewer } from '@/global/session/viewer'
import { keepEntered } from '@/global/visit/entered'

interface Topic {
  iChannelId: Id
  sPhotoUrl?: string
  sTitle?: Text
}

const MIN_TOPICS = 3

/** Lets the member choose topics to follow, at least three. */
export class TopicPicker extends BaseController {
  readonly loader = new Loader<Topic[]>('goal/listChannel', {}, { method: 'post', staysOnRefusal: true })
  /** The ids of the picked topics, in the order in which they were picked. */
  picked: Id[] = []
  private readonly entered = keepEntered({
    name: 'topics',
    read: () => this.picked,
    write: picked => (this.picked = picked),
    isOnItsWay: () => this.isProcessing,
  })

  constructor() {
    super()
    // From now on, every change counts as entered. Without this, only texts would, but the ids are numbers.
    this.entered.markSaved()
  }

  get canSave(): boolean {
    return this.picked.length >= MIN_TOPICS && !this.isProcessing
  }

  toggle(id: Id): void {
    this.picked = this.picked.includes(id) ? this.picked.filter(other => other !== id) : [...this.picked, id]
  }

  /** Returns true once the site has saved the picked topics. */
  async save(): Promise<boolean> {
    if (!this.canSave) return false
    const data = { channel: this.picked, iUserId: $viewer.get('iUserId') }
    return !!(await this.send('goal/saveChannel', data, { replyNeeds: 'nothing', onSuccess: this.entered.markSaved }))
  }
}
