import { markRaw, nextTick } from 'vue'
import { type Sentence, t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { sendFile } from '@/global/file/upload'
import { goToPage } from '@/global/navigation/navigation'
import { escapeHTML } from '@/global/text/markup'
import { isOffered, type KeptForm, pick, putBackKept, toKeptForm } from './kept-form'
import { waitForPicks, isPicking } from '@/global/visit/picks'
import { BaseController } from '../base-controller'
import { keepEntered } from '@/global/visit/entered'
import { type Field, type FormSettings, getFields, isShown, readOptions, type Values } from './form-settings'
import { Loader } from '../load/loader'

/**
 * Everything that a form does: it loads, holds what the member enters, checks it field by field, sends it once, and
 * leads on. What differs from form to form is a table. A screen that is nothing but a form is a file like this one, and
 * stands with `history: false` in its package:
 *
 *     export default formScreen(({ id }) => ({
 *       title: id ? 'Edit Event' : 'Create Event',
 *       load: id ? { api: 'event/formedit', data: { iEventId: id } } : { api: 'event/formadd' },
 *       data: { iEventId: id },
 *       fill: event => id && { title: unescapeHTML(event.sTitle), start_date: …, category: event.iCategoryId },
 *       fields: ({ isPublic }, reply) => [
 *         { name: 'title', label: 'Event Name', required: 'Please enter Event Name.' },
 *         { name: 'start_date', label: 'Start Date', kind: 'date', start: dayjs().format('YYYY-MM-DD') },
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
 * A screen that draws more than the form gives `new Form(…)` to a `FormPage` or a `FormBody`. Where the site has other
 * names or values than the fields, `fill` and `body` translate.
 */
export class Form<const N extends string = string> extends BaseController {
  data: Values<N>
  /** That of the load. */
  reply: any = {}
  isReady = false
  /** It changes what is there already. */
  isFilled = false
  /** It adds something, although the site has filled in a part of it. */
  private beginsEmpty = false
  private readonly loader?: Loader<any>
  /** The field that kept the form from being saved. */
  private wrongField = ''
  private isLeaving = false
  private readonly entered: ReturnType<typeof keepEntered>
  /** What is to be changed, as the site has it. Once something was sent, nobody knows. */
  private known: Values = {}
  readonly settings: FormSettings<N>
  /** What the form was opened with, whatever the site says. */
  private readonly given: string[]

  constructor(settings: FormSettings<N>) {
    super()
    this.settings = markRaw(settings)
    this.data = settings.data ?? {}
    this.given = Object.keys(this.data)
    const { title, api } = settings
    this.entered = keepEntered({
      name: `${title} ${typeof api === 'string' ? api : ''}`,
      read: () => this.isReady && this.data,
      store: this.readEntered,
      write: this.putBack,
      isReady: () => this.isReady,
      isOnItsWay: () => this.isProcessing,
      isChange: () => !!this.changes,
    })
    if (settings.load) {
      const { api, data, isOptional, ...load } = settings.load
      const refused = isOptional && { refused: () => this.begin({}) }
      this.loader = new Loader<any>(api, data, {
        method: 'post',
        cache: false,
        // Not while it's on its way: what comes next is up to the answer.
        once: () => this.isProcessing,
        ...refused,
        ...load,
        take: this.begin,
      })
    } else this.begin({})
  }

  /** Names what the site has already. Undefined if the form adds something. */
  get changes(): string | undefined {
    const { api, load, isRemembered } = this.settings
    return isRemembered || (this.isFilled && !this.beginsEmpty) ? JSON.stringify([api, load]) : undefined
  }
  get isUnsaved(): boolean {
    return this.entered.isUnsaved()
  }
  get error(): unknown {
    return this.loader?.error
  }
  get isLost(): boolean {
    return !!this.error
  }
  async load(): Promise<void> {
    await this.loader?.load()
  }

  /**
   * Also runs when the form is read again. What the member has entered stays then; the choices, and what they haven't
   * touched, are new: they may have made the company that the form asks for.
   */
  private begin(reply: any): void {
    const { data, settings } = this
    const isFirst = !this.isReady
    const changed: Values = isFirst ? {} : pick(data, this.entered.getChanged())
    const filled = settings.load && settings.fill?.(reply)
    // Otherwise the member would save an empty form over what they have.
    if (filled && !settings.load?.isOptional && !Object.keys(reply).length)
      throw new Error('The answer lacks what is to be changed')
    this.reply = reply
    this.isFilled = !!filled
    const renewed = filled ?? this.getStarts(reply)
    Object.assign(data, renewed)
    // What takes care of its changes by itself, such as `Pictures`, is the same object as before.
    const isHeld = (name: string) => typeof changed[name] === 'object' && changed[name] === data[name as N]
    this.isReady = true
    const { fields, known: before } = this
    // The rest is the member's own, such as a photo to be added, or may change with that, such as the main photo.
    const isFromSite = ({ name, kind }: Field<N>) =>
      !!filled && name in filled && ![kind, data[name]].some(part => typeof part === 'object')
    const names = fields.filter(isFromSite).map(({ name }) => name)
    this.known = pick(data, names)
    if (isFirst) {
      const written = fields.filter(({ kind = 'text', options }) => !options && texts.includes(kind))
      this.beginsEmpty = written.length > 0 && !written.some(({ name }) => data[name])
      this.entered.markSaved()
    } else this.entered.markRenewed(Object.keys(renewed).filter(name => !isHeld(name)))
    Object.assign(data, changed)
    this.tellReplaced(before)
  }

  /** Others may have changed the same fields meanwhile, or the member at a desk: what stands here would take their place. */
  private tellReplaced(before: Values = {}): void {
    const { known, data } = this
    // Who has left it reads so once they are back.
    if (this.closed) return void Object.assign(known, before)
    const isReplaced = (name: string) =>
      name in before && ![before[name], data[name as N]].map(String).includes(String(known[name]))
    if (Object.keys(known).some(isReplaced))
      void $modal.alert(t('This was changed elsewhere after you had begun. Saving replaces that, cancelling keeps it.'))
  }

  /** What a new form begins with. A choice that is there already, and still offered, stays as the member has seen it. */
  private getStarts(reply: any): Values {
    const { data, settings, given } = this
    const isFree = (field: Field) => !given.includes(field.name) && !isOffered(field, data)
    const free = getFields(settings.fields, data, reply).filter(isFree)
    return Object.fromEntries(free.map(field => [field.name, getStart(field)]))
  }

  private readEntered(): unknown {
    const { data, settings, reply, entered } = this
    const fields = getFields(settings.fields, data, reply)
    const kept = toKeptForm(fields, data, entered.getChanged(), !this.closed && isPicking())
    return kept && { ...kept, known: pick(this.known, kept.changed) }
  }
  private putBack(kept: KeptForm): void {
    const { data, settings, reply, isFilled } = this
    const fields = getFields(settings.fields, { ...data, ...pick(kept.values, kept.changed) }, reply)
    putBackKept(fields, data, kept, !isFilled)
    const { changed, known: before = {} } = kept
    this.tellReplaced(before)
    // What is on its way from the last form will be new here, but not from elsewhere.
    for (const name of changed) if (!(name in before)) delete this.known[name]
  }

  get fields(): Field<N>[] {
    const fields = getFields(this.settings.fields, this.data, this.reply).filter(isShown)
    // Otherwise Vue would look for changes inside of the components.
    for (const { kind } of fields) if (typeof kind === 'object') markRaw(kind)
    if (this.changes) return fields
    // All that stands in a new form was typed, also what comes back into it later: tags in it aren't the site's.
    return fields.map(field => (field.kind === 'markup' ? { ...field, kind: 'long' } : field))
  }

  /** False while a field is wrong without a message: the member sees by themselves what is missing. */
  get canSave(): boolean {
    return this.isReady && !this.isProcessing && !this.fields.some(field => this.findFault(field) === true)
  }

  /** The message at the field that kept the form from being saved, until the member has mended it. */
  getError(field: Field<N>): string {
    const fault = field.name === this.wrongField && this.findFault(field)
    return isSaid(fault) ? t(fault) : ''
  }

  private findFault({ name, required, check }: Field<N>): Sentence | boolean | undefined {
    const value = this.data[name]
    return required && (value ?? '') === '' ? required : check?.(value, this.data)
  }

  private async refuse(field: Field<N>): Promise<void> {
    const fault = this.findFault(field)
    if (!isSaid(fault)) return
    await $modal.alert(escapeHTML(t(fault)))
    this.wrongField = field.name
    await nextTick()
    if (!this.closed) showError()
  }

  async save(): Promise<void> {
    if (!this.isReady || this.isProcessing || this.isLeaving) return
    const reply = await this.sendAll()
    if (reply && !this.closed) await this.leadOn(reply)
  }

  private sendAll(): Promise<Reply | undefined> {
    const { api, beforeSending, body, file, sending = {}, whenDone } = this.settings
    let { data } = this
    const complete = async () => {
      await waitForPicks()
      this.check()
      await beforeSending?.(this.data)
      data = { ...this.data }
      this.known = {}
      return { ...(body?.(data) ?? data) }
    }
    const transmit = (sent: object) => {
      const request = typeof api === 'string' ? api : api(data)
      const path = file && data[file]
      return path ? sendFile(request, path, sent, sending) : $http2[sending.method ?? 'post'](request, sent, sending)
    }
    return this.send('save', complete, {
      via: transmit,
      ...sending,
      whenDone: reply => {
        this.entered.markSaved()
        whenDone?.(reply, data)
      },
    })
  }

  private check(): void {
    const wrong = this.fields.find(this.findFault)
    this.wrongField = ''
    if (!wrong) return
    if (!this.closed) void this.refuse(wrong)
    this.stop()
  }

  private async leadOn(reply: Reply): Promise<void> {
    const { next = this.goBack } = this.settings
    // The next screen may take a moment to come: until then another tap must not save once more.
    this.isLeaving = true
    const address = typeof next === 'string' ? next : await next(reply, this)
    if (address && !this.closed) goToPage(address)
    if (address !== false) return
    this.entered.markSaved()
    this.isLeaving = false
  }
}

const texts: Field['kind'][] = ['text', 'title', 'long', 'markup']

/** A fault without a message needs none: the member sees by themselves what is missing. */
const isSaid = (fault: Sentence | boolean | undefined): fault is Sentence => !!fault && fault !== true

function getStart(field: Field): unknown {
  if ('start' in field || !('options' in field) || field.kind === 'several') return field.start
  return readOptions(field.options)[0]?.value ?? ''
}

function showError() {
  const field = document.querySelector('.field .error')?.closest('.field')
  field?.scrollIntoView({ block: 'center' })
  field?.querySelector<HTMLElement>('.input, input, button')?.focus({ preventScroll: true })
}
