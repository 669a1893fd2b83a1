import { BaseController } from '@/global/base/base-controller'
import { type Draft, useDraft } from '@/global/visit/draft'
import { isSame, mergeNewest } from '@/global/base/form/merge-changes'
import { Loader } from '@/global/base/load/loader'
import { Model } from '@/global/base/item/model'
import { isSameId, readList, type Text } from '@/global/request/values'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { getDataVersion, isOutdated } from '@/global/request/changes'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { toTypedText, toMarkup, unescapeHTML } from '@/global/text/markup'
import type { RitualGroup, Ritual } from './ritual'

/** Makes keys. */
let count = 0

/** A short text that the member has written in a group of a ritual. */
export class RitualEntry extends Model {
  /** Identifies the entry within the app, because a new one has no id until the site has saved it. */
  readonly key = ++count
  declare description?: Text
  /** The text that was sent last. The site may have it although no response has come. */
  sentText?: string

  getText(): string {
    return toTypedText(this.description)
  }
}

const toGroup = ({ id, title }: Record<string, any>): RitualGroup => ({
  id,
  title: ['%s', unescapeHTML(title)],
  inputName: String(id),
  empty: 'Description cannot be empty!',
})

/**
 * The controller of a ritual, a screen on which the member writes short texts every week. They are sorted into groups,
 * such as the answers to one question. Each group has an input, whose text is a draft until it's saved as an entry.
 */
export class RitualController extends BaseController {
  groups: RitualGroup[] = []
  entries: RitualEntry[] = []
  /** The new entries that are being sent. Each promise resolves to true if the site has saved the entry. */
  readonly sending = new Set<Promise<boolean>>()
  /** Which groups are unfolded, by the names of their inputs. */
  unfolded: Record<string, boolean> = {}
  readonly loader: Loader<unknown>
  /** The version of the site's data when the entries were last requested. `isOutdated` compares it with the latest one. */
  private requestedVersion = 0

  constructor(readonly ritual: Ritual) {
    super()
    const { groups = [], requests } = ritual
    this.showGroups(groups)
    this.loader = new Loader<unknown>(requests.load, {}, { request: this.loadRitual, onReply: this.showEntries })
  }

  /** Returns the draft for the text in a group's input. */
  useDraft({ inputName }: RitualGroup): Draft {
    return useDraft(`${this.ritual.requests.save} ${inputName}`)
  }
  /** Shows the groups. Those with a draft are unfolded, so that the member sees it. */
  private showGroups(groups: RitualGroup[]): void {
    this.groups = groups
    for (const group of groups) this.unfolded[group.inputName] ??= !!this.useDraft(group).entered.text
  }

  /** Loads the groups, if the site defines them, and then the entries. */
  private async loadRitual(): Promise<unknown> {
    const { requests } = this.ritual
    const load = (api: string) => $http2.post(api, {}, { kind: 'load' })
    this.requestedVersion = getDataVersion()
    if (requests.loadGroups) this.showGroups(readList(await load(requests.loadGroups)).map(toGroup))
    return load(requests.load)
  }
  /**
   * Shows the loaded entries, unless the member has changed something since they were requested. The response may lack
   * that change, so the known entries stay, and the loader reloads them by itself.
   */
  private showEntries(reply: unknown): void {
    const mayLackChange = this.sending.size > 0 || isOutdated(this.requestedVersion)
    if (this.loader.isReady && mayLackChange) return
    this.entries = readList(reply).map(this.mergeEntry)
  }
  /** Updates the record of a known entry instead of replacing it, because the member may be editing it just now. */
  private mergeEntry(row: object): RitualEntry {
    const entry = this.makeEntry(row)
    const id = entry.getId()
    const knownEntry = id ? this.entries.find(other => isSameId(other.getId(), id)) : undefined
    return knownEntry?.merge(row) ?? entry
  }
  private makeEntry(row: object): RitualEntry {
    return RitualEntry.from({ idAttribute: this.ritual.fields.id }, row)
  }

  private getGroupId(entry: RitualEntry): unknown {
    return entry[this.ritual.fields.groupId as keyof RitualEntry]
  }
  getEntries({ id }: RitualGroup): RitualEntry[] {
    return this.entries.filter(entry => isSameId(this.getGroupId(entry), id))
  }

  /** Folds or unfolds a group. This also counts as leaving its input, so the text there may be saved. */
  toggleGroup(group: RitualGroup): void {
    this.saveOnLeaving(group)
    this.unfolded[group.inputName] = !this.unfolded[group.inputName]
  }

  private getInputText(group: RitualGroup): string {
    return this.useDraft(group).entered.text.trim()
  }

  /** Saves the text in a group's input, or says that it's empty. */
  submitInput(group: RitualGroup): void {
    if (this.getInputText(group)) void this.sendDraft(group)
    // After a double tap the input is empty because its text is being sent. That isn't an error.
    else if (!this.sending.size) void $modal.alert(t(group.empty!))
  }

  /**
   * Saves the text in a group's input if the ritual `savesOnLeaving`. A text that came back after a failure is only sent
   * again once the member has changed it, because it may have arrived.
   */
  saveOnLeaving(group: RitualGroup): void {
    if (!this.ritual.savesOnLeaving || this.closed) return
    const text = this.getInputText(group)
    const failedText = this.useDraft(group).returned?.text.trim()
    if (text && text !== failedText) void this.sendDraft(group)
  }
  /** To be called before the screen closes. */
  saveAllOnLeaving(): void {
    this.groups.forEach(this.saveOnLeaving)
  }
  /** Saves the texts in all inputs, also those that came back after a failure. */
  protected sendAllDrafts(): void {
    for (const group of this.groups) if (this.getInputText(group)) void this.sendDraft(group)
  }

  /** Empties a group's input, and saves the text as a new entry. Returns true if the site has saved it. */
  private sendDraft(group: RitualGroup): Promise<boolean> {
    const draft = this.useDraft(group)
    draft.entered.text = draft.entered.text.trim()
    const sent = draft.send(({ text }) => this.addEntry(group, text))
    this.sending.add(sent)
    void sent.then(() => this.sending.delete(sent))
    return sent
  }

  /** The texts in the inputs of all groups, by the names of the inputs. Empty ones are left out. */
  private getEnteredTexts(): Record<string, string> {
    const texts = this.groups.map(group => [group.inputName, this.getInputText(group)])
    return Object.fromEntries(texts.filter(([, text]) => text))
  }

  /** Shows the new entry at once, and sends it. If the site refuses it, the text returns to its input. */
  private addEntry({ id, inputName }: RitualGroup, description: string): Promise<unknown> {
    const { requests, fields, sendsAllInputs } = this.ritual
    const entry = this.makeEntry({ [fields.groupId]: id, description: toMarkup(description) })
    this.entries.unshift(entry)
    // This group's input is empty by now.
    const inputs = sendsAllInputs ? { ...this.getEnteredTexts(), [inputName]: description } : {}
    const data = { ...inputs, [fields.sentGroupId]: id, sDescription: description }
    const undo = () => {
      this.entries = this.entries.filter(({ key }) => key !== entry.key)
      this.unfolded[inputName] = true
    }
    const onSuccess = (reply: Reply) => {
      entry.merge(reply.data)
      // An entry without an id can't be edited, so the entries are loaded again.
      if (!entry.getId()) void this.loader.reloadIfOutdated()
    }
    // Without a `busyField`, the next entry needn't wait for this one.
    return this.send(requests.save, data, { busyField: false, undo, onSuccess })
  }

  /**
   * Saves the new text of an entry. Returns undefined if the site hasn't saved it. `textBefore` is the text that the member
   * began to change. A reload may have replaced it in the entry since.
   */
  saveEntryText(entry: RitualEntry, description: string, textBefore = entry.getText()): Promise<unknown> {
    const { requests, fields } = this.ritual
    const data = { sDescription: description, [fields.sentGroupId]: this.getGroupId(entry), iId: entry.getId() }
    const onSuccess = (reply: Reply) => entry.merge({ description: toMarkup(description), ...reply.data })
    const hasConflict = (rows: unknown) => {
      entry.merge(readList(rows).find(row => isSameId(row[fields.id], entry.getId())))
      return ![textBefore, description, entry.sentText].some(text => isSame(text, entry.getText()))
    }
    const request = async () => {
      await mergeNewest(this.loader, hasConflict)
      entry.sentText = description
      return $http2.post(requests.save, data)
    }
    return this.send(requests.save, data, { record: entry, onSuccess, request })
  }

  /** Deletes an entry from the site, after asking the member. */
  async deleteEntry(entry: RitualEntry): Promise<void> {
    const ask = 'Are you sure you want to delete this item?'
    const data = { iEntryId: entry.getId() }
    const isDeleted = await this.send(this.ritual.requests.remove, data, { ask, record: entry })
    if (isDeleted) this.entries = this.entries.filter(other => !isSameId(other.getId(), entry.getId()))
    // The site may have refused because the entry was already deleted on another device.
    else void this.loader.reloadIfOutdated()
  }
}
