import { findLate, getName } from './late.js'

/** What begins an action: controllers have them, and some functions of the same names. */
const BEGINS = /^(send|change|toggle)$/

/** What only reads may come after something else: nobody misses it, and it changes nothing in another's name. */
function isLoad({ arguments: [, , options] }) {
  const settings = Object.fromEntries((options?.properties ?? []).map(({ key, value }) => [key?.name, value?.value]))
  return settings.method === 'get' ? settings.kind !== 'change' : /^(load|poll)$/.test(settings.kind)
}

/**
 * An action begins at its tap, as `app/global/request/send.ts` tells. Until one that begins late, the screen may have
 * closed, somebody else may have signed in, and a second tap counts.
 */
export default findLate(
  'This action begins late. What it waits for stands in its `data` or `via`: see app/global/request/send.ts',
  node => node.type === 'CallExpression' && BEGINS.test(getName(node.callee)) && !isLoad(node),
)
