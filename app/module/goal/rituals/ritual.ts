import { BaseController } from '@/global/base/BaseController'
import { readRows } from '@/global/base/list-page'
import { Loader } from '@/global/base/Loader'
import { Model } from '@/global/base/Model'
import { isSameId, type Text } from '@/global/base/values'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { $globalData } from '@/global/session/global-data'
import { unescapeHTML } from '@/global/text/markup'
import type { Group, Ritual } from './settings'

let count = 0

/** A short text that the member has written. */
export class Entry extends Model {
  /** Tells it apart before the site has given it an id. */
  readonly key = ++count
  declare description?: Text

  getText(): string {
    return unescapeHTML(this.description)
  }
}

/** A weekly ritual: groups, what was written in each, and what is being written. */
export class RitualCtrl extends BaseController {
  groups: Group[] = []
  entries: Entry[] = []
  boxes: Record<string, string> = {}
  /** The groups that show what is in them, by their boxes. */
  opened: Record<string, boolean> = {}
  loader: Loader<unknown>
  /** Entries on their way; each tells whether the site has taken it. */
  protected readonly sending = new Set<Promise<boolean>>()

  constructor(readonly ritual: Ritual) {
    super()
    if (ritual.savesOnLeaving) this.keepBoxes()
    const { groups } = ritual
    if (typeof groups === 'string') this.loader = this.load(groups, this.takeQuestions)
    else {
      this.groups = groups
      this.loader = this.load(ritual.requests.load, this.takeEntries)
    }
  }

  /** What the site didn't take once the screen was closed stands in its box on the next visit. */
  private keepBoxes(): void {
    const name = this.ritual.requests.save
    this.boxes = $globalData.get(name) ?? this.boxes
    $globalData.set(name, this.boxes)
    for (const box in this.boxes) this.opened[box] = !!this.boxes[box]
  }

  private load(api: string, take: (rows: any[]) => void): Loader<unknown> {
    return new Loader<unknown>(api, {}, { method: 'post', take: reply => take(readRows(reply) ?? []) })
  }
  private takeQuestions(rows: Pick<Group, 'id' | 'title'>[]): void {
    this.groups = rows.map(({ id, title }) => ({
      id,
      title: unescapeHTML(title),
      box: String(id),
      empty: 'Description cannot be empty!',
    }))
    this.loader = this.load(this.ritual.requests.load, this.takeEntries)
  }
  private takeEntries(rows: object[]): void {
    this.entries = rows.map(row => this.makeEntry(row))
  }
  private makeEntry(row: object): Entry {
    return Entry.from({ idAttribute: this.ritual.fields.id }, row)
  }

  private getGroupId(entry: Entry): unknown {
    return entry[this.ritual.fields.group as keyof Entry]
  }
  getEntries({ id }: Group): Entry[] {
    return this.entries.filter(entry => isSameId(this.getGroupId(entry), id))
  }

  toggle(group: Group): void {
    this.leave(group)
    this.opened[group.box] = !this.opened[group.box]
  }

  private isBlank = ({ box }: Group) => !this.boxes[box]?.trim()

  enter(group: Group): void {
    if (!this.isBlank(group)) void this.add(group)
    // Pressed twice, the key doesn't mean an empty entry.
    else if (!this.sending.size) void $modal.alert(t(group.empty!))
  }

  /** Also for each box that is still open when the screen closes. */
  leave(group: Group): void {
    if (this.ritual.savesOnLeaving && !this.isBlank(group) && !this.closed) void this.add(group)
  }
  leaveAll(): void {
    this.groups.forEach(this.leave)
  }

  /** The entry shows at once. What the site doesn't take goes back into its box, before what was typed meanwhile. */
  private add({ id, box }: Group): Promise<boolean> {
    const { requests, fields, sendsBoxes } = this.ritual
    const texts = Object.fromEntries(Object.entries(this.boxes).map(([name, text]) => [name, text.trim()]))
    const description = texts[box]!
    const entry = this.makeEntry({ [fields.group]: id, description })
    this.entries.unshift(entry)
    delete this.boxes[box]

    const data = { ...(sendsBoxes && texts), [fields.sentGroup]: id, sDescription: description }
    const undo = () => {
      this.entries = this.entries.filter(({ key }) => key !== entry.key)
      this.boxes[box] = [description, this.boxes[box]].filter(Boolean).join(' ')
      this.opened[box] = true
    }
    const sending = this.send(requests.save, data, { busy: false, undo }).then(reply => {
      entry.merge(reply?.data)
      this.sending.delete(sending)
      return !!reply
    })
    this.sending.add(sending)
    return sending
  }

  /** Answers whether the site has taken the new text. */
  async change(entry: Entry, description: string): Promise<boolean> {
    const { requests, fields } = this.ritual
    const data = { sDescription: description, [fields.sentGroup]: this.getGroupId(entry), iId: entry.getId() }
    const reply = await this.send(requests.save, data, { on: entry })
    if (reply) entry.merge({ description, ...reply.data })
    return !!reply
  }

  async remove(entry: Entry): Promise<void> {
    const ask = t('Are you sure you want to delete this item?')
    const data = { iEntryId: entry.getId() }
    const reply = await this.send(this.ritual.requests.remove, data, { ask, busy: 'isProcessingDelete' })
    if (!reply) return
    const { id = entry.getId() } = reply
    this.entries = this.entries.filter(other => !isSameId(other.getId(), id))
  }
}
