import { markRaw, nextTick } from 'vue'
import { type Sentence, t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { sendFile } from '@/global/file/upload'
import { goToPage } from '@/global/navigation/navigation'
import { escapeHTML } from '@/global/text/markup'
import {
  hasChangedTime,
  hasSelectedOption,
  isTimeField,
  type KeptForm,
  pickValues,
  restoreKeptForm,
  toKeptForm,
} from './kept-form'
import { waitForPickedPhotos, isPhotoPending } from '@/global/visit/picks'
import { BaseController } from '../base-controller'
import type { ChangedFields } from '@/global/visit/changed-fields'
import { keepEntered } from '@/global/visit/entered'
import { onAnyReturn } from '@/global/visit/while-open'
import { type Field, type FormSettings, getFields, isShown, readOptions, type Values } from './form-settings'
import { Loader } from '../load/loader'
import { CONFLICT, mergeChanges, mergeNewest } from './merge-changes'

/**
 * The state and behaviour of a form: it loads the values, validates them, sends them, and opens the next screen.
 * `FormSettings` define what is special about each form. If a screen consists only of a form, its file exports nothing but
 * a `formScreen`. (In the package's `main.ts`, such a screen has `history: false`, so that going back skips it.)
 *
 *     export default formScreen(({ id }) => ({
 *       title: id ? 'Edit Event' : 'Create Event',
 *       load: id ? { api: 'event/formedit', data: { iEventId: id } } : { api: 'event/formadd' },
 *       data: { iEventId: id },
 *       fill: event => id && { title: unescapeHTML(event.sTitle), start_date: …, category: event.iCategoryId },
 *       fields: ({ isPublic }, reply) => [
 *         { name: 'title', label: 'Event Name', required: 'Please enter Event Name.' },
 *         { name: 'start_date', label: 'Start Date', kind: 'date', initial: dayjs().format('YYYY-MM-DD') },
 *         { name: 'category', label: 'Category', options: reply.categoryOptions },
 *         { name: 'isPublic', label: 'Anyone may come', kind: 'tick' },
 *         { name: 'iMaxGuests', label: 'Guests', kind: 'number', show: isPublic },
 *         { name: 'photoPath', label: 'Main Photo', kind: 'picture' },
 *       ],
 *       api: id ? 'event/edit' : 'event/create',
 *       file: 'photoPath',
 *       next: reply => `#/app/event/${reply.iEventId}`,
 *     }))
 *
 * A screen that also shows other things passes `new Form(…)` to a `FormPage` or a `FormBody`. If the server has other
 * names or values than the fields, `fill` and `body` convert them.
 */
export class Form<const N extends string = string> extends BaseController {
  data: Values<N>
  /** The response to `settings.load`. */
  reply: any = {}
  isReady = false
  /** The last response to `settings.load` contained values to edit. */
  private hasServerValues = false
  /**
   * The form adds something new. Also true if the server has sent values, but all text fields are empty, for example a
   * question without an answer yet.
   */
  isNew = true
  private readonly loader?: Loader<any>
  /** The name of the invalid field that has prevented the form from being saved. */
  private invalidField = ''
  private isLeaving = false
  private readonly entered: ChangedFields
  readonly settings: FormSettings<N>
  /** The names in `settings.data`. These fields don't get a start value. */
  private readonly presetNames: string[]

  constructor(settings: FormSettings<N>) {
    super()
    this.settings = markRaw(settings)
    this.data = settings.data ?? {}
    this.presetNames = Object.keys(this.data)
    const { title, api } = settings
    // If the form closes unsaved, this keeps what `store` returns. It's passed to `write` when the same form opens again.
    this.entered = keepEntered({
      name: `${title} ${typeof api === 'string' ? api : ''}`,
      read: () => this.data,
      store: this.collectEntered,
      write: this.restoreEntered,
      isReady: () => this.isReady,
      // Some photos are uploaded as soon as they're picked.
      isOnItsWay: () => this.isProcessing || Object.values<any>(this.data).some(value => value?.isUploading),
      isPreparedFirst: true,
      // Only a "Cancel" says that going back discards the changes. An arrow in its place doesn't.
      seemsSaved: () => !!settings.backArrow && !this.isNew,
      // An edit that is being sent moves to the form that opens again, but not with new `Pictures`, which would be uploaded
      // twice.
      isEdit: () => !this.isNew && !Object.values<any>(this.data).some(value => value?.hasNew),
    })
    // Until the form has loaded, nothing in `data` was entered by the member.
    this.entered.markSaved()
    if (settings.load) {
      const { api, data, isOptional, ...loaderSettings } = settings.load
      this.loader = new Loader<any>(api, data, {
        method: 'post',
        cache: false,
        // A form isn't reloaded while it's being saved, because it usually closes after that.
        skipsReload: () => this.isProcessing,
        onRefusal: isOptional ? () => this.fillFields({}) : undefined,
        ...loaderSettings,
        onReply: reply => {
          if (this.fillFields(reply)) this.warnOfConflict()
        },
      })
    } else this.fillFields({})
    onAnyReturn(this.renewStartValues)
  }

  /** Identifies what the form edits. `send` sends forms with the same key one after another. Undefined for a new item. */
  get editedItemKey(): string | undefined {
    const { api, load } = this.settings
    return this.isNew ? undefined : JSON.stringify([api, load])
  }
  get isUnsaved(): boolean {
    return this.entered.isUnsaved()
  }
  get error(): unknown {
    return this.loader?.error
  }
  get hasLoadFailed(): boolean {
    return !!this.error
  }
  async load(): Promise<void> {
    await this.loader?.load()
  }

  /** Returns true if others have changed a value that the member has changed, too. */
  private fillFields(reply: any): boolean {
    const { settings } = this
    const valuesToEdit = settings.load && settings.fill?.(reply)
    // From an empty response, the member would get an empty form, and saving it would delete all values on the server.
    if (valuesToEdit && !settings.load?.isOptional && !Object.keys(reply).length)
      throw new Error('The answer lacks what is to be changed')
    this.reply = reply
    this.hasServerValues = !!valuesToEdit
    const values = valuesToEdit ?? this.getStartValues(reply)
    if (this.isReady) return this.mergeReloadedValues(values)
    this.setInitialValues(values)
    return false
  }
  private setInitialValues(values: object): void {
    const { data, settings } = this
    Object.assign(data, values)
    this.isReady = true
    const textFields = this.shownFields.filter(isTextField)
    const beginsEmpty = textFields.length > 0 && !textFields.some(({ name }) => data[name])
    this.isNew = !settings.isEdit && (!this.hasServerValues || beginsEmpty)
    this.entered.markSaved()
  }
  /**
   * After a reload, updates all fields that the member hasn't changed. For example, they may have added a company on another
   * screen, which is one of the options now. Returns true if there is a conflict.
   */
  private mergeReloadedValues(values: Values): boolean {
    const { data, entered } = this
    const valuesBefore = this.getKnownServerValues()
    const changedNames = entered.getChangedFields()
    const isChanged = (name: string) => changedNames.includes(name)
    // An object such as `Pictures` is the same one after a reload, and the member's changes are still in it.
    const isSameObject = (name: string) => typeof values[name] === 'object' && values[name] === data[name as N]
    // `entered` remembers the server's values, and compares the form with them. If the member has left, it keeps the old
    // value of a field that they have changed. So a conflict is still found when they come back, and can be warned of.
    const keepsOldValue = (name: string) => isChanged(name) && (this.closed || isSameObject(name))
    const names = Object.keys(values)
    const updatedNames = names.filter(name => !keepsOldValue(name))
    const unchangedNames = names.filter(name => !isChanged(name))
    entered.markReloaded(pickValues(values, updatedNames))
    Object.assign(data, pickValues(values, unchangedNames))
    return mergeChanges(data, valuesBefore, values)
  }

  /** Returns the values that the server surely has. Fields that may have changed there are left out. */
  private getKnownServerValues(): Values {
    return this.hasServerValues ? this.entered.getSavedValues() : {}
  }

  private warnOfConflict(): void {
    if (!this.closed) void $modal.alert(t(CONFLICT))
  }

  /** Returns the start values of a new form. After a reload, selected options stay selected if they still exist. */
  private getStartValues(reply: any): Values {
    const { data, settings, presetNames, entered } = this
    const fields = getFields(settings.fields, data, reply)
    const keepsTimes = hasChangedTime(fields, entered.getChangedFields())
    const isKept = (field: Field) => hasSelectedOption(field, data) || (keepsTimes && isTimeField(field))
    const needsStartValue = (field: Field) => !presetNames.includes(field.name) && !isKept(field)
    const startFields = fields.filter(needsStartValue)
    return Object.fromEntries(startFields.map(field => [field.name, getStartValue(field)]))
  }

  /** Start values such as the current time may be days old when the member comes back to a new form. */
  private renewStartValues(): void {
    const canRenew = this.isReady && !this.hasServerValues && !this.isProcessing
    if (canRenew) this.mergeReloadedValues(this.getStartValues(this.reply))
  }

  private collectEntered(): KeptForm | undefined {
    const { data, settings, reply, entered } = this
    const fields = getFields(settings.fields, data, reply)
    const kept = toKeptForm(fields, data, entered.getChangedFields())
    if (!kept) return
    // If the phone ends the app meanwhile, an alert says later that the photo is missing: see `KeptForm`.
    const isTakingPhoto = !this.closed && isPhotoPending()
    const known = pickValues(this.getKnownServerValues(), kept.changed)
    return { ...kept, photo: isTakingPhoto ? 'file://' : undefined, known }
  }
  private restoreEntered(kept: KeptForm): void {
    const { data, settings, reply, isNew } = this
    // Which fields the form has may depend on what the member had entered.
    const restoredData = { ...data, ...pickValues(kept.values, kept.changed) }
    const fields = getFields(settings.fields, restoredData, reply)
    restoreKeptForm(fields, data, kept, isNew)
    if (mergeChanges(data, kept.known ?? {}, this.getKnownServerValues())) this.warnOfConflict()
  }

  get shownFields(): Field<N>[] {
    const fields = getFields(this.settings.fields, this.data, this.reply).filter(isShown)
    // Vue must not make the components of custom fields reactive.
    for (const { kind } of fields) if (typeof kind === 'object') markRaw(kind)
    if (!this.isNew) return fields
    // In a new form, all text was typed by the member. A tag in it, such as "<b>", is just text and not HTML.
    return fields.map(field => (field.kind === 'markup' ? { ...field, kind: 'long' } : field))
  }

  /** False disables "Save", for example while a `validate` returns true because it's obvious what is missing. */
  get canSave(): boolean {
    return this.isReady && !this.isProcessing && !this.shownFields.some(field => this.findFault(field) === true)
  }

  /** Returns the error message of the field that has prevented saving, until the member has corrected it. */
  getShownError(field: Field<N>): string {
    if (field.name !== this.invalidField) return ''
    const fault = this.findFault(field)
    return hasMessage(fault) ? t(fault) : ''
  }

  /** Returns the error message if the field is invalid, or true if it's obvious what is missing. */
  private findFault({ name, required, validate }: Field<N>): Sentence | boolean | undefined {
    const value = this.data[name]
    const isEmpty = value === undefined || value === null || value === ''
    if (required && isEmpty) return required
    return validate?.(value, this.data)
  }

  private async showFault(field: Field<N>): Promise<void> {
    const fault = this.findFault(field)
    if (!hasMessage(fault)) return
    await $modal.alert(escapeHTML(t(fault)))
    this.invalidField = field.name
    await nextTick()
    if (!this.closed) focusInvalidField()
  }

  /** Sends the form unless a field is invalid. After success, the next screen opens. */
  async save(): Promise<void> {
    if (!this.isReady || this.isProcessing || this.isLeaving) return
    const reply = await this.submit()
    if (reply && !this.closed) await this.openNextScreen(reply)
  }

  private submit(): Promise<Reply | undefined> {
    const { title, heading, beforeSending, sendOptions, onSuccess } = this.settings
    // The values as they're sent, because the member may change the form before the response.
    let savedData: Values<N> = {}
    const completeData = async () => {
      // A photo may still be loading.
      await waitForPickedPhotos()
      this.ensureValid()
      await beforeSending?.(this.data)
      return this.data
    }
    const sendNewest = async () => {
      await this.mergeNewestValues()
      savedData = { ...this.data }
      this.entered.markUnsure()
      return this.sendValues(savedData)
    }
    // "save" isn't sent: `request` calls the API itself.
    return this.send('save', completeData, {
      title: title ?? heading,
      ...sendOptions,
      request: sendNewest,
      onSuccess: reply => {
        this.entered.markSaved()
        onSuccess?.(reply, savedData)
      },
    })
  }

  /** Converts the values for the server, and sends them together with the form's file or pictures. */
  private async sendValues(values: Values<N>): Promise<unknown> {
    const { api = '', body, file, pictures, sendOptions = {} } = this.settings
    const sendForm = (sent: object) => {
      const chosenApi = typeof api === 'string' ? api : api(values)
      const filePath = file && values[file]
      if (filePath) return sendFile(chosenApi, filePath, sent, sendOptions)
      return $http2[sendOptions.method ?? 'post'](chosenApi, sent, sendOptions)
    }
    const sent = (await body?.(values)) ?? values
    if (sendOptions.request) return sendOptions.request(sent)
    return pictures ? values[pictures].saveWithForm(sent, api ? sendForm : undefined) : sendForm(sent)
  }

  /** Adds what others have changed since the form was loaded. Throws if there is a conflict, so that the member decides. */
  private async mergeNewestValues(): Promise<void> {
    const { loader, isNew, hasServerValues } = this
    if (!loader || isNew || !hasServerValues) return
    await mergeNewest(loader, this.fillFields)
    // Both changes together may be invalid, for example the new start and the new end of an event.
    this.ensureValid()
  }

  /** If a field is invalid, shows its error message, and throws so that the form isn't sent. */
  private ensureValid(): void {
    const invalid = this.shownFields.find(this.findFault)
    this.invalidField = ''
    if (!invalid) return
    if (!this.closed) void this.showFault(invalid)
    this.cancelAction()
  }

  private async openNextScreen(reply: Reply): Promise<void> {
    const { next = this.goBack } = this.settings
    // The next screen may take a moment to open. Until then, another tap on "Save" must not send the form again.
    this.isLeaving = true
    const address = typeof next === 'string' ? next : await next(reply, this)
    if (address && !this.closed) goToPage(address)
  }
}

const textKinds: Field['kind'][] = ['text', 'title', 'long', 'markup']
const isTextField = ({ kind = 'text', options }: Field) => !options && textKinds.includes(kind)

const hasMessage = (fault: Sentence | boolean | undefined): fault is Sentence => !!fault && fault !== true

function getStartValue(field: Field): unknown {
  const startsWithFirstOption = 'options' in field && field.kind !== 'several' && !('initial' in field)
  return startsWithFirstOption ? (readOptions(field.options)[0]?.value ?? '') : field.initial
}

function focusInvalidField() {
  const field = document.querySelector('.field .error')?.closest('.field')
  field?.scrollIntoView({ block: 'center' })
  // In a field with several text boxes, such as a poll's answers, the empty one needs the member's attention.
  const box =
    field?.querySelector<HTMLElement>('.input:placeholder-shown') ??
    field?.querySelector<HTMLElement>('.input:not([aria-hidden]), input, button')
  box?.focus({ preventScroll: true })
}
