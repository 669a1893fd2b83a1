import { BaseController } from '@/global/base/base-controller'
import { type Draft, useDraft } from '@/global/visit/draft'
import { Loader } from '@/global/base/load/loader'
import { Model } from '@/global/base/item/model'
import { isSameId, readList, type Text } from '@/global/request/values'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { $globalData } from '@/global/session/global-data'
import { toTyped, toMarkup, unescapeHTML } from '@/global/text/markup'
import type { RitualGroup, Ritual } from './ritual'

// eslint-disable-next-line no-restricted-syntax -- it only makes keys
let count = 0

/** A short text that the member has written. */
export class RitualEntry extends Model {
  /** Tells it apart before the site has given it an id. */
  readonly key = ++count
  declare description?: Text

  getText(): string {
    return toTyped(this.description)
  }
}

/** What the member has written. What is still being sent as the screen closes shows on the next visit. */
class Written {
  entries: RitualEntry[] = []
  /** Each answers whether the site has saved it. */
  sending = new Set<Promise<boolean>>()
}

const readQuestion = ({ id, title }: Record<string, any>): RitualGroup => ({
  id,
  title: ['%s', unescapeHTML(title)],
  box: String(id),
  empty: 'Description cannot be empty!',
})

/** A weekly ritual: groups, what was written in each, and what is being written. */
export class RitualController extends BaseController {
  groups: RitualGroup[] = []
  readonly written: Written
  /** The groups that show what is in them, by their boxes. */
  opened: Record<string, boolean> = {}
  readonly loader: Loader<unknown>

  constructor(readonly ritual: Ritual) {
    super()
    const { groups, requests } = ritual
    const place = `entries ${requests.save}`
    this.written = $globalData.get<Written>(place) ?? new Written()
    $globalData.set(place, this.written)
    if (typeof groups !== 'string') this.begin(groups)
    this.loader = new Loader<unknown>(requests.load, {}, { via: this.load, take: this.takeEntries })
  }

  get entries(): RitualEntry[] {
    return this.written.entries
  }
  set entries(entries: RitualEntry[]) {
    this.written.entries = entries
  }

  /** What stands in the box of a group. */
  useDraft({ box }: RitualGroup): Draft {
    return useDraft(`${this.ritual.requests.save} ${box}`)
  }
  private begin(groups: RitualGroup[]): void {
    this.groups = groups
    for (const group of groups) this.opened[group.box] ??= !!this.useDraft(group).held.text
  }

  /** What stands in the groups comes after them. */
  private async load(): Promise<unknown> {
    const { groups, requests } = this.ritual
    const ask = (api: string) => $http2.post(api, {}, { kind: 'load' })
    if (typeof groups === 'string') this.begin(readList(await ask(groups)).map(readQuestion))
    return ask(requests.load)
  }
  private takeEntries(reply: unknown): void {
    // The next visit has the same entries, and perhaps newer ones by now.
    if (this.isGone) return
    const listed = readList(reply).map(this.takeEntry)
    this.entries = [...this.entries.filter(this.isOnItsWay), ...listed]
  }
  /** One that is here already keeps its record: the member may be changing its text just now. */
  private takeEntry(row: object): RitualEntry {
    const entry = this.makeEntry(row)
    const id = entry.getId()
    if (!id) return entry
    // Where the answer is late, the site may list what is still on its way here.
    const isSent = (other: RitualEntry) =>
      this.isOnItsWay(other) &&
      isSameId(this.getGroupId(other), this.getGroupId(entry)) &&
      other.getText() === entry.getText()
    const known = this.entries.find(other => isSameId(other.getId(), id)) ?? this.entries.find(isSent)
    return known?.merge(row) ?? entry
  }
  private isOnItsWay(entry: RitualEntry): boolean {
    return !!entry.isProcessing && !entry.getId()
  }
  private makeEntry(row: object): RitualEntry {
    return RitualEntry.from({ idAttribute: this.ritual.fields.id }, row)
  }

  private getGroupId(entry: RitualEntry): unknown {
    return entry[this.ritual.fields.group as keyof RitualEntry]
  }
  getEntries({ id }: RitualGroup): RitualEntry[] {
    return this.entries.filter(entry => isSameId(this.getGroupId(entry), id))
  }

  toggle(group: RitualGroup): void {
    this.leave(group)
    this.opened[group.box] = !this.opened[group.box]
  }

  private isBlank = (group: RitualGroup) => !this.useDraft(group).held.text.trim()

  enter(group: RitualGroup): void {
    if (!this.isBlank(group)) void this.add(group)
    // A second press right after the first doesn't mean an empty entry.
    else if (!this.written.sending.size) void $modal.alert(t(group.empty!))
  }

  /** Also called for all boxes when the screen closes. What has come back into its box waits for a tap or a change. */
  leave(group: RitualGroup): void {
    const { held, back } = this.useDraft(group)
    const isBack = held.text.trim() === back?.text.trim()
    if (this.ritual.savesOnLeaving && !this.isBlank(group) && !isBack && !this.closed) void this.add(group)
  }
  leaveAll(): void {
    this.groups.forEach(this.leave)
  }
  protected addAll(): void {
    for (const group of this.groups) if (!this.isBlank(group)) void this.add(group)
  }

  private add(group: RitualGroup): Promise<boolean> {
    const { sending } = this.written
    const draft = this.useDraft(group)
    draft.held.text = draft.held.text.trim()
    const sent = draft.send(({ text }) => this.save(group, text))
    sending.add(sent)
    void sent.then(() => sending.delete(sent))
    return sent
  }

  /** The entry shows at once. If the site refuses it, it's back in its box. */
  private save({ id, box }: RitualGroup, description: string): Promise<unknown> {
    const { requests, fields, sendsBoxes } = this.ritual
    const entry = this.makeEntry({ [fields.group]: id, description: toMarkup(description), isProcessing: true })
    this.entries.unshift(entry)
    const others = this.groups
      .map(group => [group.box, this.useDraft(group).held.text.trim()])
      .filter(([, text]) => text)
    const boxes = sendsBoxes && { ...Object.fromEntries(others), [box]: description }
    const data = { ...boxes, [fields.sentGroup]: id, sDescription: description }
    const undo = () => {
      this.entries = this.entries.filter(({ key }) => key !== entry.key)
      this.opened[box] = true
    }
    const whenDone = (reply: Reply) => {
      entry.merge({ ...reply.data, isProcessing: false })
      // The entries may have been loaded meanwhile, with this one.
      const isAgain = (other: RitualEntry) => other.key !== entry.key && isSameId(other.getId(), entry.getId())
      if (entry.getId()) this.entries = this.entries.filter(other => !isAgain(other))
      else void this.loader.renew()
    }
    return this.send(requests.save, data, { busy: false, undo, whenDone })
  }

  /** Answers nothing if the site hasn't saved the new text. */
  change(entry: RitualEntry, description: string): Promise<unknown> {
    const { requests, fields } = this.ritual
    const data = { sDescription: description, [fields.sentGroup]: this.getGroupId(entry), iId: entry.getId() }
    const whenDone = (reply: Reply) => entry.merge({ description: toMarkup(description), ...reply.data })
    return this.send(requests.save, data, { on: entry, whenDone })
  }

  async remove(entry: RitualEntry): Promise<void> {
    const ask = 'Are you sure you want to delete this item?'
    const data = { iEntryId: entry.getId() }
    const reply = await this.send(this.ritual.requests.remove, data, { ask, on: entry })
    if (!reply) return
    const { id = entry.getId() } = reply
    this.entries = this.entries.filter(other => !isSameId(other.getId(), id))
  }
}
