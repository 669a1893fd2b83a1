import type { Component } from 'vue'
import { type English, type Sentence, t } from '@/global/language/language'
import type { Reply } from '@/global/request/reply'
import type { UploadOptions } from '@/global/file/upload'
import { plainText } from '@/global/text/markup'
import type { LoaderSettings } from '../load/loader'
import { isSet, readList } from '@/global/request/values'

/** The values of a form by the names of their fields. */
export type Values<N extends string = string> = { [name in N]?: any }

/** An option of a field: `[value, text]`, or an object as the server sends it, such as `{ id, title }`. */
export type Option = [value: unknown, text: English, icon?: string] | Record<string, any>

export type FieldKind =
  /** A single line. This is the default for fields without `options`. */
  | 'text'
  /** A text without line breaks that may wrap, for a title or a sentence. */
  | 'title'
  | 'long'
  /** Like `long`, but the text may be HTML from the website's editor. The form gets it as the server sends it. */
  | 'markup'
  | 'name'
  | 'email'
  | 'password'
  | 'web'
  | 'phone'
  /** Entered with a decimal comma or point. Null if the field was emptied. */
  | 'number'
  /** Like `number`, but the value is a text, such as "12.50". */
  | 'amount'
  /** One of the `options`, selected in the phone's own list. This is the default for fields with `options`. */
  | 'choice'
  /** One of the `options`, which are all visible. */
  | 'list'
  /** Any number of the `options`. The value is a list of the selected ones. */
  | 'several'
  /** The value is 1 or 0, or one of those that `inputProps: { on, off }` names. */
  | 'switch'
  | 'tick'
  | 'stars'
  /** "MM-DD-YYYY" once the member has selected a day. */
  | 'date'
  /** "HH:mm:00" */
  | 'time'
  /** A `Place`. */
  | 'place'
  /** The path of the picture on the device. If the site expects the picture itself, `body` converts it with `toDataUrl`. */
  | 'picture'
  /** Any number of pictures. The value is an object of the class `Pictures`, which uploads them. */
  | 'pictures'

export interface Field<N extends string = string> {
  name: N
  /** A text of the app, which is translated when it's drawn. A text from the server is passed as `['%s', title]`. */
  label: Sentence
  /** One of the kinds, or a component with the value as its `v-model`, and the props `label` and `error`. */
  kind?: FieldKind | Component
  /** If the list is empty, the field is hidden, unless `show` is true. */
  options?: Option[]
  /**
   * The field decides who may see or do something. If its option no longer exists when an unsaved form is restored, the text
   * isn't put into the form, so that nobody else gets to see it.
   */
  isPrivacy?: true
  /** The initial value in a new form, unless its `data` has one. By default, a field with `options` starts with the first. */
  initial?: unknown
  placeholder?: Sentence
  /** Stands below the field. */
  note?: English
  /** Stands above the field, where a group of fields begins. */
  heading?: English
  /** If this is given, but falsy or "0", the field is hidden. Its value is sent all the same. */
  show?: unknown
  /** The error message if the field is empty. Spaces count as text. */
  required?: Sentence
  /** Returns the error message for an invalid value. True shows no message, but disables "Save". */
  validate?: (value: any, data: Values) => Sentence | boolean | undefined
  /** Called after the member has changed the field, to update others that depend on it. */
  onChange?: (data: Values) => void
  /** The field shares its line with the next one. */
  half?: boolean
  /** The label stands inside the empty field and not above it. */
  labelInside?: boolean
  /** An asterisk stands before the label. */
  hasAsterisk?: boolean
  /** Other props of the field's component, or attributes of its input: `autocomplete`, `rows`, `disabled` … */
  inputProps?: Record<string, unknown>
}

/** The fields of a form. They may depend on what the member has entered so far, and on the response to `load`. */
export type Fields<N extends string = string> = Field<N>[] | ((data: any, reply: any) => Field<N>[])

/** What opens after saving. See `next` below. */
export type Next = string | void

/** The saved form, as it's passed to `next`. */
export interface SavedForm {
  data: Values
  /** The response to the request `load`. */
  reply: any
  goBack(): void
}

/** What is special about one form; `Form` shows an example. Texts are translated when they're drawn. */
export interface FormSettings<N extends string = string> {
  title?: English
  /** A heading above the fields. */
  heading?: English
  /** A paragraph above the fields, below the `heading`. */
  text?: English
  /** The label of the button that saves, if not "Save". */
  button?: English
  /** `icons`: a cross and a check mark in place of "Cancel" and "Save". `below`: a button below the fields. */
  buttons?: 'icons' | 'below'
  /** Looks like a sheet of paper, without frames, for writing a longer text. The field above the text is its title. */
  isSheet?: boolean
  /** An arrow in place of "Cancel". It leads back, or to this address. */
  backArrow?: boolean | string
  /** Stands below the form, such as a bar. */
  footer?: Component

  /**
   * The request for the options of the fields, and for the values to edit. With `isOptional`, an empty form opens if the
   * server refuses it.
   */
  load?: LoaderSettings<any> & { api: string; data?: object; isOptional?: boolean }
  /** The initial values. They are all sent, also those without a field. The form modifies this object, not a copy. */
  data?: object
  /**
   * Returns the values to edit from the response to `load`. They are added to `data`, so all of them are sent, too. If this
   * returns nothing, the form adds something new.
   *
   * The server sends texts as HTML. Convert them with `unescapeHTML` for fields of the kind `text`, and for `title` and
   * `long` with `toTypedText`, which also restores line breaks. Fields of the kind `markup` take them as they are, unless the
   * server wants them back as plain text.
   */
  fill?: (reply: any) => object | undefined
  fields: Fields<N>
  /**
   * Set for a form that edits something without loading it first, such as a setting, or something that may have no text yet.
   * Otherwise it would count as a form that adds something new.
   */
  isEdit?: boolean

  /** The request that saves, or a function that chooses it. Needed unless the form consists of nothing but `pictures`. */
  api?: string | ((data: Values<NoInfer<N>>) => string)
  /** Called before the form is sent, and awaited: an attachment may still be uploading, for example. */
  beforeSending?: (data: Values<NoInfer<N>>) => unknown
  /** Converts the values for the request. */
  body?: (data: Values<NoInfer<N>>) => object | Promise<object>
  /** The field whose picture or video is uploaded with the request, if it has one. */
  file?: NoInfer<N>
  /** The field with the `Pictures` that are uploaded after that request. */
  pictures?: NoInfer<N>
  /** Options of the request that saves: `ask`, `toast`, `failText` … */
  sendOptions?: Omit<UploadOptions, 'onSuccess'>
  /** Called once the server has saved the form, even if the member has left it by then. */
  onSuccess?: (reply: Reply, data: Values<NoInfer<N>>) => void
  /** What opens after saving: an address, or a function that may return one. By default the app goes back. */
  next?: string | ((reply: Reply, form: SavedForm) => Next | Promise<Next>)
}

export const getFields = <N extends string>(fields: Fields<N>, data: Values, reply: any): Field<N>[] =>
  typeof fields === 'function' ? fields(data, reply) : fields

export function isShown(field: Field): boolean {
  if ('show' in field) return isSet(field.show)
  return !('options' in field) || readList(field.options).length > 0
}

/** An option as the fields draw it. */
export interface Choice {
  value: any
  label: string
  icon?: string
}

/** Converts and translates options for drawing. The server has several names for their value and text. */
export const readOptions = (options: unknown): Choice[] =>
  readList<Option>(options).flatMap(option => {
    if (Array.isArray(option)) {
      const [value, label, icon] = option
      // The server may send an empty array in place of an option.
      return typeof label === 'string' ? { value, label: t(label as English), icon } : []
    }
    const value = findDefined(option.value, option.sValue, option.key, option.id)
    const label = findDefined(option.label, option.sPhrase, option.val, option.title)
    return value === undefined ? [] : { value, label: plainText(label) }
  })

const findDefined = (...values: unknown[]) => values.find(value => value !== undefined)
