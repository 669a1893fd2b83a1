import { isSet } from '@/global/request/values'

/** The `check` of fields that may have no current value. The form can't be saved until one is chosen. */
export const isUnchosen = (key: unknown): boolean => (key ?? '') === ''

/**
 * Returns the keys of the choices that are on, in the site's order. Throws if the site has sent no choices, so that the
 * form can't be saved: that would turn everything off.
 */
export function readCheckedKeys(choices: Record<string, any>[] = []): unknown[] {
  if (!choices.length) throw new Error('The site has sent no choices')
  return [...new Set(choices.filter(({ checked }) => isSet(checked)).map(({ key }) => key))]
}
