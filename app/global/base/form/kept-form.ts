import { ensurePlainText } from '@/global/text/markup'
import { AudienceGone, alertLostText } from '@/global/visit/restore-entered'
import { type Field, isShown, readOptions, type Values } from './form-settings'
import { isClassObject } from './merge-changes'

/** What is stored of an unsaved form. It's restored when the form opens again, even after a restart of the app. */
export interface KeptForm {
  /** The fields that the member has changed. */
  changed: string[]
  values: Values
  /** The server's values of the `changed` fields. `Form` adds them, to notice later if they were also changed elsewhere. */
  known?: Values
  /** The fields that decide who may see the content. */
  privacy?: string[]
  /**
   * "file://" if the member was just taking a photo, which has no address yet. After a restart of the app, no file is found
   * there, so an alert says that the photo is missing.
   */
  photo?: string
}

export const pickValues = (values: Values, names: string[]): Values =>
  Object.fromEntries(names.map(name => [name, values[name]]))

const getNames = (fields: Field[]) => fields.map(({ name }) => name)
const toText = (value: unknown) => String(value ?? '')

/** Whether the field has options, and what is selected is still one of them. */
export function hasSelectedOption({ name, options }: Field, values: Values): boolean {
  const offered = readOptions(options).map(({ value }) => toText(value))
  // A field of the kind `several` has a list of values.
  const selected = [values[name]].flat().map(toText)
  return name in values && offered.length > 0 && selected.every(value => offered.includes(value))
}

export const isTimeField = ({ kind }: Field): boolean => kind === 'date' || kind === 'time'
/**
 * Whether the member has changed a day or a time. The others then stay as well, because they belong together, such as the
 * start and the end of an event.
 */
export const hasChangedTime = (fields: Field[], changed: string[]): boolean =>
  fields.some(field => isTimeField(field) && changed.includes(field.name))

/** Returns what to store of the form, without passwords, or undefined if nothing was changed. */
export function toKeptForm(fields: Field[], data: Values, changed: string[]): KeptForm | undefined {
  const passwords = getNames(fields.filter(({ kind }) => kind === 'password'))
  const isStorable = (name: string) => !passwords.includes(name)
  const storable = changed.filter(isStorable)
  if (!storable.length) return
  return {
    changed: storable,
    values: pickValues(data, Object.keys(data).filter(isStorable)),
    privacy: getNames(fields.filter(({ isPrivacy }) => isPrivacy)),
  }
}

/**
 * Restores what the member had entered, except for selected options that no longer exist. If one of these was the audience of
 * the text, this throws before it changes anything. Otherwise the member might send the text to other people.
 */
export function restoreKeptForm(fields: Field[], data: Values, kept: KeptForm, isNew: boolean): void {
  const { changed, values, privacy = [] } = kept
  const enteredFields = getFieldsToRestore(fields, kept, isNew)
  const isOptionGone = (field: Field) => {
    // A field with `several` selected options is restored even if one of them no longer exists.
    const hasOneOption = 'options' in field && field.kind !== 'several'
    return hasOneOption && isShown(field) && !hasSelectedOption(field, values)
  }
  const knownNames = [...Object.keys(data), ...getNames(fields)]
  const removedFields = changed.filter(name => !knownNames.includes(name))
  const notRestored = [...getNames(enteredFields.filter(isOptionGone)), ...removedFields]
  if (notRestored.some(name => privacy.includes(name))) {
    const textFields = fields.filter(field => !('options' in field) && changed.includes(field.name))
    const texts = textFields.map(({ name }) => ensurePlainText(values[name]))
    throw new AudienceGone(texts.join(' '))
  }
  // The form no longer has a place for these texts, so the member reads them in an alert.
  alertLostText(removedFields.map(name => values[name]))

  const entered = new Set([...changed, ...getNames(enteredFields)])
  for (const name of entered) if (!notRestored.includes(name)) restoreValue(data, name, values[name])
}

/**
 * Returns the fields that the member had changed. In a new form, it also returns options and times that they had left as they
 * were, because the form may begin with other ones by now.
 */
function getFieldsToRestore(fields: Field[], { changed, values }: KeptForm, isNew: boolean): Field[] {
  const isChanged = ({ name }: Field) => changed.includes(name)
  if (!isNew) return fields.filter(isChanged)
  const keepsTimes = hasChangedTime(fields, changed)
  return fields.filter(field => {
    const hasSelection = 'options' in field && !!toText(values[field.name])
    return isChanged(field) || hasSelection || (keepsTimes && isTimeField(field))
  })
}

function restoreValue(data: Values, name: string, stored: any) {
  const value = data[name]
  // `Pictures` and `Attachments` have this method, for example.
  if (typeof value?.restoreStored === 'function') value.restoreStored(stored)
  // An object of a class keeps its class. Only its fields are restored.
  else if (isClassObject(value)) Object.assign(value, stored)
  else data[name] = stored
}
