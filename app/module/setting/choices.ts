import { isSet } from '@/global/request/values'

/** For fields without a current value: nothing can be saved until one is chosen. */
export const isUnchosen = (key: unknown): boolean => (key ?? '') === ''

/**
 * The keys of what is on, in the site's order. Where nothing came that could be on, the form counts as lost: saved, it
 * would turn everything off.
 */
export function readChecked(choices: Record<string, any>[] = []): unknown[] {
  if (!choices.length) throw new Error('The site has sent no choices')
  return [...new Set(choices.filter(({ checked }) => isSet(checked)).map(({ key }) => key))]
}
