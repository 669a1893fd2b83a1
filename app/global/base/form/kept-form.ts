import { ensurePlainText } from '@/global/text/markup'
import { AudienceGone, alertLostText } from '@/global/visit/restore-entered'
import { type Field, isShown, readOptions, type Values } from './form-settings'

/** What is stored of an unsaved form. It's restored when the form opens again, even after a restart of the app. */
export interface KeptForm {
  /** The fields that the member has changed. */
  changed: string[]
  values: Values
  /** The values that the server had in the `changed` fields, to notice later if they were also changed elsewhere. */
  known?: Values
  /** The fields that decide who may see the content. */
  privacy?: string[]
  /**
   * "file://" if the member was just taking a photo, which had no address yet. After a restart of the app, this counts as a
   * missing file, so an alert tells the member that the photo is missing.
   */
  photo?: string
}

export const pickValues = (values: Values, names: string[]): Values =>
  Object.fromEntries(names.map(name => [name, values[name]]))

const toText = (value: unknown) => String(value ?? '')

export function isValueOffered({ name, options }: Field, values: Values): boolean {
  const offered = new Set(readOptions(options).map(({ value }) => toText(value)))
  return name in values && offered.size > 0 && [values[name]].flat().every(value => offered.has(toText(value)))
}

/** Returns what to store of the form, without passwords, or undefined if nothing was changed. */
export function toKeptForm(
  fields: Field[],
  data: Values,
  changed: string[],
  isTakingPhoto: boolean,
): KeptForm | undefined {
  const secrets = fields.filter(({ kind }) => kind === 'password').map(({ name }) => name)
  const isStorable = (name: string) => !secrets.includes(name)
  const storable = changed.filter(isStorable)
  if (!storable.length) return
  return {
    changed: storable,
    values: pickValues(data, Object.keys(data).filter(isStorable)),
    privacy: fields.filter(({ isPrivacy }) => isPrivacy).map(({ name }) => name),
    photo: isTakingPhoto ? 'file://' : undefined,
  }
}

/**
 * Restores the fields that the member had changed. A new form also gets back the options that they had left as they were,
 * because one of these may say who can read the text. If that audience no longer exists, this throws before it changes
 * anything, so that nobody else gets to see the text. Other fields whose option no longer exists aren't restored. If the
 * member had changed a day or a time in a new form, all its days and times are restored, because they belong together.
 */
export function restoreKeptForm(fields: Field[], data: Values, kept: KeptForm, isNew: boolean): void {
  const { changed, values, privacy = [] } = kept
  const shouldRestore = ({ name }: Field) => changed.includes(name) || (isNew && !!toText(values[name]))
  const choices = fields.filter(field => 'options' in field && shouldRestore(field))
  const gone = choices.filter(field => isShown(field) && field.kind !== 'several' && !isValueOffered(field, values))
  const isKnown = (name: string) => name in data || fields.some(field => field.name === name)
  const unknown = changed.filter(name => !isKnown(name)).map(name => ({ name }))
  if ([...gone, ...unknown].some(({ name }) => privacy.includes(name))) {
    const written = fields.filter(field => !('options' in field) && changed.includes(field.name))
    throw new AudienceGone(written.map(({ name }) => ensurePlainText(values[name])).join(' '))
  }
  alertLostText(unknown.map(({ name }) => values[name]))
  const times = fields.filter(({ kind }) => kind === 'date' || kind === 'time')
  const restoredTimes = isNew && times.some(({ name }) => changed.includes(name)) ? times : []
  const names = new Set([...changed, ...[...choices, ...restoredTimes].map(({ name }) => name)])
  for (const { name } of [...gone, ...unknown]) names.delete(name)
  for (const name of names) {
    const held = data[name]
    if (typeof held?.restoreStored === 'function') held.restoreStored(values[name])
    // An object of a class keeps its class. Only its fields are restored.
    else if (held && typeof held === 'object' && ![Object, Array].includes(held.constructor))
      Object.assign(held, values[name])
    else data[name] = values[name]
  }
}
