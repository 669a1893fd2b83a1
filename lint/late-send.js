import { createAfterAwaitRule, getName } from './late.js'

/** The functions that start an action. Some are methods of controllers. */
const STARTS = /^(send|changeItem|toggle)$/

/** True for requests that only read data. These may start after an `await`, because nothing is lost if they aren't sent. */
function onlyReads({ arguments: [, , options] }) {
  const settings = Object.fromEntries((options?.properties ?? []).map(({ key, value }) => [key?.name, value?.value]))
  return settings.method === 'get' ? settings.kind !== 'change' : /^(load|poll)$/.test(settings.kind)
}

/**
 * Reports actions that start only after an `await`, and not at the tap. Until such an action starts, the screen may close,
 * another member may sign in, and a second tap would start it twice. See `app/global/request/send.ts`.
 */
export default createAfterAwaitRule(
  'Start this action at the tap, not after an `await`. Move what has to be awaited into its `data` or `request`: see app/global/request/send.ts',
  node => node.type === 'CallExpression' && STARTS.test(getName(node.callee)) && !onlyReads(node),
)
