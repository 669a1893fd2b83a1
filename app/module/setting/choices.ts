import { isSet } from '@/global/request/values'

/** As the `check` of a field without a current value, keeps the form from being saved until the member chooses one. */
export const isUnchosen = (key: unknown): boolean => (key ?? '') === ''

/**
 * Returns the keys of the choices that are on, in the site's order. Throws if the site has sent no choices, so that the
 * form can't be saved: that would turn everything off.
 */
export function readCheckedKeysOrThrow(choices: Record<string, any>[] = []): unknown[] {
  if (!choices.length) throw new Error('The site has sent no choices')
  return [...new Set(choices.filter(({ checked }) => isSet(checked)).map(({ key }) => key))]
}
