import { readWords } from '@/global/text/markup'
import { AudienceGone, alertLostText } from '@/global/visit/restore-entered'
import { type Field, isShown, readOptions, type Values } from './form-settings'

/** What waits of a form for the next one, once it has closed or the app has ended. */
export interface KeptForm {
  /** The fields that the member has changed. */
  changed: string[]
  values: Values
  /** What the site had in their place. */
  known?: Values
  /** Those that say who may see something. */
  privacy?: string[]
  /** They were just taking one. */
  photo?: string
}

export const pick = (values: Values, names: string[]): Values =>
  Object.fromEntries(names.map(name => [name, values[name]]))

const toKey = (value: unknown) => String(value ?? '')

/** Whether the value of a field is among its choices. */
export function isOffered({ name, options }: Field, values: Values): boolean {
  const offered = new Set(readOptions(options).map(({ value }) => toKey(value)))
  return name in values && offered.size > 0 && [values[name]].flat().every(value => offered.has(toKey(value)))
}

/** Passwords are left out. */
export function toKeptForm(
  fields: Field[],
  data: Values,
  changed: string[],
  isTakingPhoto: boolean,
): KeptForm | undefined {
  const secrets = fields.filter(({ kind }) => kind === 'password').map(({ name }) => name)
  const isOpen = (name: string) => !secrets.includes(name)
  const open = changed.filter(isOpen)
  if (!open.length) return
  return {
    changed: open,
    values: pick(data, Object.keys(data).filter(isOpen)),
    privacy: fields.filter(({ isPrivacy }) => isPrivacy).map(({ name }) => name),
    photo: isTakingPhoto ? 'file://' : undefined,
  }
}

/**
 * Puts back what was changed. In a new form that's also each choice that was only seen: who may read a text goes with its
 * words. If the site no longer offers that, this throws before anything has changed: nobody else must see the text. Any
 * other choice that is gone becomes what the form begins with. The time that was seen goes with a day that was picked.
 */
export function putBackKept(fields: Field[], data: Values, kept: KeptForm, isNew: boolean): void {
  const { changed, values, privacy = [] } = kept
  const isMeant = ({ name }: Field) => changed.includes(name) || (isNew && !!toKey(values[name]))
  const choices = fields.filter(field => 'options' in field && isMeant(field))
  const gone = choices.filter(field => isShown(field) && field.kind !== 'several' && !isOffered(field, values))
  const isKnown = (name: string) => name in data || fields.some(field => field.name === name)
  const unknown = changed.filter(name => !isKnown(name)).map(name => ({ name }))
  if ([...gone, ...unknown].some(({ name }) => privacy.includes(name))) {
    const written = fields.filter(field => !('options' in field) && changed.includes(field.name))
    throw new AudienceGone(written.map(({ name }) => readWords(values[name])).join(' '))
  }
  alertLostText(unknown.map(({ name }) => values[name]))
  const times = fields.filter(({ kind }) => kind === 'date' || kind === 'time')
  const seen = isNew && times.some(({ name }) => changed.includes(name)) ? times : []
  const names = new Set([...changed, ...[...choices, ...seen].map(({ name }) => name)])
  for (const { name } of [...gone, ...unknown]) names.delete(name)
  for (const name of names) {
    const held = data[name]
    if (typeof held?.putBack === 'function') held.putBack(values[name])
    // What is an object of a class stays one.
    else if (held && typeof held === 'object' && ![Object, Array].includes(held.constructor))
      Object.assign(held, values[name])
    else data[name] = values[name]
  }
}
