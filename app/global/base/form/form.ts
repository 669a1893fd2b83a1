import { markRaw, nextTick } from 'vue'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import type { Reply } from '@/global/request/reply'
import { upload } from '@/global/request/upload'
import { isPicking, takePicks } from '@/global/ui/field/picks'
import { BaseController } from '../base-controller'
import { stayWith } from '../entered'
import { type Field, type FormSettings, getFields, isShown, readOptions, type Values } from './form-settings'
import { Loader } from '../load/loader'

/**
 * Everything that a form does: it loads, holds what is entered, checks it in order, sends it once, and leads on. What
 * differs is a table. A screen that is nothing but a form is a file like this, with `history: false` in its package:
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
 * One that draws more gives `new Form(…)` to `FormPage` or `FormBody`, and a component of its own is a field's `kind`.
 * `fill` and `body` turn the site's names and values into those of the fields and back.
 */
export class Form<const N extends string = string> extends BaseController {
  data: Values<N>
  /** What the load has brought. */
  reply: any = {}
  isReady = false
  private readonly loader?: Loader<any>
  /** The field that held up the last save. */
  private wrong = ''
  private isDone = false
  private readonly entered = stayWith(
    () => this.isReady && this.data,
    () => this.isProcessing,
  )
  readonly settings: FormSettings<N>

  constructor(settings: FormSettings<N>) {
    super()
    this.settings = markRaw(settings)
    this.data = settings.data ?? {}
    if (settings.load) {
      const { api, data, isOptional, ...load } = settings.load
      const refused = isOptional && { refused: () => this.begin({}) }
      this.loader = new Loader<any>(api, data, {
        method: 'post',
        cache: false,
        once: this.entered.isUnsaved,
        ...refused,
        ...load,
        take: this.begin,
      })
    } else this.begin({})
  }

  get isLost(): boolean {
    return !!this.loader?.isLost
  }
  async load(): Promise<void> {
    await this.loader?.load()
  }

  private begin(reply: any): void {
    const { data, settings } = this
    // Something was entered while it was read again.
    if (this.isReady && this.entered.isUnsaved()) return
    this.reply = reply
    const filled = settings.fill?.(reply)
    if (filled) Object.assign(data, filled)
    else {
      const unset = getFields(settings.fields, data, reply).filter(({ name }) => !(name in data))
      for (const field of unset) data[field.name] = getStart(field)
    }
    this.isReady = true
    this.entered.rest()
  }

  get fields(): Field<N>[] {
    const fields = getFields(this.settings.fields, this.data, this.reply).filter(isShown)
    // Vue would look for changes inside of the components.
    for (const { kind } of fields) if (typeof kind === 'object') markRaw(kind)
    return this.isProcessing ? fields.map(hold) : fields
  }

  /** False as well while something is missing that goes without saying. */
  get canSave(): boolean {
    return this.isReady && !this.isProcessing && !this.fields.some(field => this.judge(field) === true)
  }

  /** What is wrong with a field, from the save that it held up until it's mended. */
  getError(field: Field<N>): string {
    const fault = field.name === this.wrong && this.judge(field)
    return typeof fault === 'string' ? t(fault) : ''
  }

  private judge({ name, required, check }: Field<N>): string | boolean | undefined {
    const value = this.data[name]
    return required && (value ?? '') === '' ? required : check?.(value, this.data)
  }

  private async refuse(field: Field<N>): Promise<void> {
    const fault = this.judge(field)
    if (typeof fault !== 'string') return
    await $modal.alert(t(fault))
    this.wrong = field.name
    await nextTick()
    if (!this.closed) showError()
  }

  async save(): Promise<void> {
    if (!this.isReady || this.isProcessing || this.isDone) return
    if (isPicking() && !(await takePicks(this))) return
    const wrong = this.fields.find(this.judge)
    this.wrong = ''
    if (wrong) return this.refuse(wrong)

    const { api, body, before, file, sending, whenDone, toast, next = this.goBack } = this.settings
    before?.(this.data)
    const sent = { ...(body?.(this.data) ?? this.data) }
    const data = { ...this.data }
    const options = {
      ...sending,
      ...(toast && { toast: typeof toast === 'string' ? t(toast) : toast }),
      whenDone: (reply: Reply) => {
        this.entered.rest()
        whenDone?.(reply, data)
      },
    }
    const path = file && data[file]
    const request = typeof api === 'string' ? api : api(data)
    const reply = await (path ? upload(this, request, path, sent, options) : this.send(request, sent, options))
    if (!reply) return
    // The next screen may take a moment to come.
    this.isDone = true
    const address = typeof next === 'string' ? next : await next(reply, this)
    if (address) this.goToPage(address)
    if (address !== false) return
    this.entered.rest()
    this.isDone = false
  }
}

/** What a tap would change stays as it is being sent. */
const hold = <N extends string>(field: Field<N>): Field<N> =>
  ['stars', 'pictures'].includes(field.kind as string) ? { ...field, locked: true } : field

function getStart(field: Field): unknown {
  if ('start' in field || !('options' in field) || field.kind === 'several') return field.start
  return readOptions(field.options)[0]?.value ?? ''
}

function showError() {
  const field = document.querySelector('.field .error')?.closest('.field')
  field?.scrollIntoView({ block: 'center' })
  field?.querySelector<HTMLElement>('.input, input, button')?.focus({ preventScroll: true })
}
