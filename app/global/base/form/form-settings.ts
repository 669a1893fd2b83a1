import type { Component } from 'vue'
import { type English, type Sentence, t } from '@/global/language/language'
import type { Reply } from '@/global/request/reply'
import type { UploadOptions } from '@/global/file/upload'
import { plainText } from '@/global/text/markup'
import type { LoaderSettings } from '../load/loader'
import { isSet, readList } from '@/global/request/values'

/** What a form holds, by the names of its fields. */
export type Values<N extends string = string> = { [name in N]?: any }

/** One choice of a field: as the site sends it, such as `{ id, title }`, or `[value, text]` where the app names it. */
export type Option = [value: unknown, text: English, icon?: string] | Record<string, any>

export type FieldKind =
  /** One line. A field without a kind and without `options` is of this one. */
  | 'text'
  /** One line that wraps, for a title or a sentence. */
  | 'title'
  | 'long'
  /** Like `long`, for a text that was perhaps written in the site's own editor. It's filled in as the site sends it. */
  | 'markup'
  | 'name'
  | 'email'
  | 'password'
  | 'web'
  | 'phone'
  /** With comma or point, as the member writes it. Null once it's emptied. */
  | 'number'
  /** The same as text, "12.50", for what the site takes as text. */
  | 'amount'
  /** One of the `options`, picked in the phone's own list. A field with `options` and without a kind is of this one. */
  | 'choice'
  /** One of the `options`, which are all in sight. */
  | 'list'
  /** Any number of the `options`: the list of those that are on. */
  | 'several'
  /** 1 or 0, or the values that `input: { on, off }` names. */
  | 'switch'
  | 'tick'
  | 'stars'
  /** "MM-DD-YYYY" once it's picked. */
  | 'date'
  /** "HH:mm:00" */
  | 'time'
  /** A `Place`. */
  | 'place'
  /** The picture's address on the device, or with `input: { encoded: true }` the picture as text. */
  | 'picture'
  /** Any number of pictures: the field holds a `Pictures`, which sends them. */
  | 'pictures'

export interface Field<N extends string = string> {
  name: N
  /** Where the site names the field: `['%s', title]`. */
  label: Sentence
  /** One of the kinds, or a component that takes the value as its `v-model`, with `label` and `error`. */
  kind?: FieldKind | Component
  /** With an empty list there is no field, unless `show` is true. */
  options?: Option[]
  /** It says who may see or do something. If a text comes back after that choice has gone, nobody else gets to see it. */
  isPrivacy?: true
  /** The value in a new form. A field with `options` begins with the first of them. */
  start?: unknown
  placeholder?: Sentence
  /** Stands below the field. */
  note?: English
  /** Stands above the field, where a group of fields begins. */
  heading?: English
  /** Without it, the field isn't drawn. Its value goes to the site all the same. */
  show?: unknown
  /** The message for an empty field. Blanks count as something. */
  required?: Sentence
  /** Answers the message for a wrong value, or true where the member sees by themselves what is missing. */
  check?: (value: any, data: Values) => Sentence | boolean | undefined
  /** Changes other fields along with this one, after the member has changed it. */
  change?: (data: Values) => void
  /** The field shares its line with the next one. */
  half?: boolean
  /** The label stands inside the empty field and not above it. */
  bare?: boolean
  /** An asterisk stands before the label. */
  marked?: boolean
  /** Whatever else the field's component or the input itself knows: `autocomplete`, `rows`, `disabled` … */
  input?: Record<string, unknown>
}

export type Fields<N extends string = string> = Field<N>[] | ((data: any, reply: any) => Field<N>[])

type Next = string | false | void

/** The form that was saved, for what comes after it. */
export interface SavedForm {
  data: Values
  /** That of the load. */
  reply: any
  goBack(): void
}

/** How one form differs from another; `Form` shows an example. Texts are translated when they're drawn. */
export interface FormSettings<N extends string = string> {
  title?: English
  /** Both stand above the fields. */
  heading?: English
  text?: English
  /** The label of the button that saves, if not "Save". */
  button?: English
  /** A cross and a check mark in place of "Cancel" and "Save"; or the button that saves, below the fields. */
  buttons?: 'icons' | 'below'
  /** A white sheet without frames, for a text of one's own. What stands before the text is its title. */
  isSheet?: boolean
  /** An arrow in place of "Cancel". It leads back, or to this address. */
  backArrow?: boolean | string
  /** Stands below the form, such as a bar. */
  footer?: Component

  /**
   * The request for the form's choices, and for what is to be changed. `isOptional`: if the site refuses it, the form
   * opens as a new one.
   */
  load?: LoaderSettings<any> & { api: string; data?: object; isOptional?: boolean }
  /** What the form holds at first, with or without a field for it. The form changes this very object. */
  data?: object
  /**
   * Answers what is to be changed, out of the load's reply. All of it goes back to the site, with or without a field
   * for it. Without an answer the form is a new one.
   *
   * The site sends texts as markup: `unescapeHTML` reads them for a field of the kind `text`, and `toTyped` for `title`
   * and `long`. `markup` takes them as they are, unless the site wants them back as they were typed.
   */
  fill?: (reply: any) => object | undefined
  fields: Fields<N>
  /** It changes what the app remembers of the site. That may be different there by now: what the form shows is sent. */
  isRemembered?: boolean

  /** The request that saves, or a function that chooses it. */
  api: string | ((data: Values<NoInfer<N>>) => string)
  /** May wait for what belongs to the fields and isn't there yet. */
  beforeSending?: (data: Values<NoInfer<N>>) => unknown
  /** Answers what is sent, where that isn't simply what the fields hold. */
  body?: (data: Values<NoInfer<N>>) => object
  /** The field whose picture or video goes along as a file, once there is one. */
  file?: NoInfer<N>
  /** For the request: `ask`, `toast`, `failText` … */
  sending?: Omit<UploadOptions, 'whenDone'>
  /** As for any request: runs once the site has saved it, also after the member has left the form. */
  whenDone?: (reply: Reply, data: Values<NoInfer<N>>) => void
  /**
   * Where the form leads, if not back: an address, or a function that may answer one. False leaves the form open, to be
   * sent again.
   */
  next?: string | ((reply: Reply, form: SavedForm) => Next | Promise<Next>)
}

export const getFields = <N extends string>(fields: Fields<N>, data: Values, reply: any): Field<N>[] =>
  typeof fields === 'function' ? fields(data, reply) : fields

export const isShown = (field: Field): boolean =>
  'show' in field ? isSet(field.show) : !('options' in field) || readList(field.options).length > 0

/** An option as it's drawn. */
export interface Choice {
  value: any
  label: string
  icon?: string
}

/** The site has several names for the value and the text of an option. The app's own texts are translated here. */
export const readOptions = (options: unknown): Choice[] =>
  readList<Option>(options).flatMap(option => {
    if (Array.isArray(option))
      return typeof option[1] === 'string' ? { value: option[0], label: t(option[1] as English), icon: option[2] } : []
    const { id, key = id, sValue = key, value = sValue, title, val = title, sPhrase = val, label = sPhrase } = option
    return value === undefined ? [] : { value, label: plainText(label) }
  })
