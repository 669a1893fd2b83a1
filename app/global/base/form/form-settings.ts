import type { Component } from 'vue'
import { t } from '@/global/language/language'
import type { Reply } from '@/global/request/reply'
import type { UploadOptions } from '@/global/request/upload'
import { plainText } from '@/global/text/markup'
import type { Form } from './form'
import type { LoaderSettings } from '../load/loader'
import { isSet, readList } from '../item/values'

/** What a form holds, by the names of its fields. */
export type Values<N extends string = string> = { [name in N]?: any }

/** The choices of a field: the site's own, such as `{ id, title }`, or `[value, text]` for those that the app names. */
export type Option = [value: unknown, text: string, icon?: string] | Record<string, any>

export type FieldKind =
  /** One line of text: the kind of a field that names none and has no choices. */
  | 'text'
  | 'long'
  /** As `long`, for a text that the site may also have as markup: it's filled in as it comes. */
  | 'markup'
  | 'name'
  | 'email'
  | 'password'
  | 'web'
  | 'phone'
  /** A number; null once it's emptied. */
  | 'number'
  /** One of several, in the phone's own list: the kind of a field that names none and has `options`. */
  | 'choice'
  /** One of several, all in sight. */
  | 'list'
  /** Several of several: the list of those that are on. */
  | 'several'
  /** 1 or 0, or whatever `input: { on, off }` names. */
  | 'switch'
  | 'tick'
  | 'stars'
  /** "MM-DD-YYYY" once it's picked. */
  | 'date'
  /** "HH:mm:00" */
  | 'time'
  /** A `Place`. */
  | 'place'
  /** The picture's address on the device, or with `input: { encoded: true }` itself as text; null once it's removed. */
  | 'picture'
  /** As many as one likes: a `Pictures`, which sends them. */
  | 'pictures'

export interface Field<N extends string = string> {
  name: N
  label: string
  /** A component of the screen's own takes the value as its `v-model`, with `label` and `error`. */
  kind?: FieldKind | Component
  /** Where there are none to choose from, the field isn't there, unless `show` is true. */
  options?: Option[]
  /** What a new form begins with. A choice begins with its first one. */
  start?: unknown
  placeholder?: string
  /** Below the field. */
  note?: string
  /** Above it, where a group of fields begins. */
  heading?: string
  /** Must hold, or the field isn't there. What it holds goes to the site all the same. */
  show?: unknown
  /** Can be seen but not changed. */
  locked?: boolean
  /** What is said when nothing was entered. Blanks count as something. */
  required?: string
  /** Answers what is wrong with it; true where that goes without saying. */
  check?: (value: any, data: Values) => string | boolean | undefined
  /** What else changes with it, once the member has changed it. */
  change?: (data: Values) => void
  /** Shares its line with the next one. */
  half?: boolean
  /** The label is only read out, and stands in the empty field. */
  bare?: boolean
  /** An asterisk before the label. */
  marked?: boolean
  /** Whatever else the field's component or the input itself knows: `autocomplete`, `rows`, `min` … */
  input?: Record<string, unknown>
}

export type Fields<N extends string = string> = Field<N>[] | ((data: any, reply: any) => Field<N>[])

type Next = string | false | void

/** What one form differs in from another; `Form` shows an example. Texts are translated when they're drawn. */
export interface FormSettings<N extends string = string> {
  title?: string
  /** Above the fields. */
  heading?: string
  text?: string
  /** In place of "Save". */
  button?: string
  /** For a text or two: a cross and a check mark in place of "Cancel" and "Save". */
  short?: boolean
  /** The button stands below the fields, as wide as they are. */
  wide?: boolean
  /** An arrow leads back in place of "Cancel", or to this address. */
  arrow?: boolean | string
  /** A bar below the form. */
  footer?: Component

  /** Asked when the form opens, for choices and for what is to be changed. `isOptional`: a refusal leaves it as a new one. */
  load?: LoaderSettings<any> & { api: string; data?: object; isOptional?: boolean }
  /** What the form holds at first, also what no field shows. It's filled in where it is. */
  data?: object
  /** Answers what the load brings to be changed. All of it goes back to the site, shown or not; nothing: the form is new. */
  fill?: (reply: any) => object | undefined
  fields: Fields<N>

  /** The request that saves, or what chooses it by what the form holds. */
  api: string | ((data: Values<NoInfer<N>>) => string)
  /** Answers what is sent, where that isn't what the fields hold. */
  body?: (data: Values<NoInfer<N>>) => object
  /** Done as soon as the form is sent: what holds on this phone, whatever the site answers. */
  before?: (data: Values<NoInfer<N>>) => void
  /** The field with a picture or a video that goes along as a file, once there is one. */
  file?: NoInfer<N>
  /** For the request: `ask`, `failText` … */
  sending?: UploadOptions
  /** Takes over what was saved, also when the member has left the form meanwhile. */
  whenDone?: (reply: Reply, data: Values<NoInfer<N>>) => void
  /** Said in place of the reply's own message. */
  toast?: string | ((reply: Reply) => string)
  /** What follows in place of going back: an address, or a step that may answer one. False: the form can be sent again. */
  next?: string | ((reply: Reply, form: Form<any>) => Next | Promise<Next>)
}

export const getFields = <N extends string>(fields: Fields<N>, data: Values, reply: any): Field<N>[] =>
  typeof fields === 'function' ? fields(data, reply) : fields

export const isShown = (field: Field): boolean =>
  'show' in field ? isSet(field.show) : !('options' in field) || readList(field.options).length > 0

/** A choice as it's drawn. */
export interface Choice {
  value: any
  label: string
  /** Before the label, where all are in sight. */
  icon?: string
}

/** The site names its choices in several ways. Those of the app are translated here. One that names nothing is none. */
export const readOptions = (options: unknown): Choice[] =>
  readList<Option>(options).flatMap(option => {
    if (Array.isArray(option))
      return typeof option[1] === 'string' ? { value: option[0], label: t(option[1]), icon: option[2] } : []
    const { id, key = id, sValue = key, value = sValue, title, val = title, sPhrase = val, label = sPhrase } = option
    return value === undefined ? [] : { value, label: plainText(label) }
  })
