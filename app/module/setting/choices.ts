import { isSet } from '@/global/request/values'

/** True while nothing is chosen. As the `validate` of a field, this keeps the form from being saved without a choice. */
export const isUnchosen = (key: unknown): boolean => key === undefined || key === null || key === ''

/**
 * Returns the keys of the choices that are on, in the site's order. Throws if the site has sent no choices, because saving
 * the form would then turn everything off.
 */
export function readCheckedKeys(choices: Record<string, any>[] = []): unknown[] {
  if (!choices.length) throw new Error('The site has sent no choices')
  return [...new Set(choices.filter(({ checked }) => isSet(checked)).map(({ key }) => key))]
}
