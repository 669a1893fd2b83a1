/** What begins an action: controllers have them, and some functions of the same names. */
const BEGINS = /^(send|submit|change|toggle)$/

const getName = ({ name, property }) => name ?? property?.name
const getFunctionName = node => getName(node?.id ?? node?.parent?.key ?? node?.parent?.id ?? {})

/** `found.then(() => …)`, `setTimeout(() => …)` and their like run it later. */
const isLater = ({ parent }) =>
  parent?.type === 'CallExpression' && /^(then|finally|setTimeout|nextTick)$/.test(getName(parent.callee))

/** What only reads may come after something else: nobody misses it, and it changes nothing in another's name. */
function isLoad({ arguments: [, , options] }) {
  const settings = Object.fromEntries((options?.properties ?? []).map(({ key, value }) => [key?.name, value?.value]))
  return settings.method === 'get' ? settings.kind !== 'change' : /^(load|poll)$/.test(settings.kind)
}

/**
 * An action begins at its tap, as `app/global/request/send.ts` tells. This finds one that begins only after something was
 * waited for, also by way of another function in the same file: until then the screen may have closed, somebody else may
 * have signed in, and a second tap counts.
 */
export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      late: 'This action begins late. What it waits for stands in its `data` or `via`: see app/global/request/send.ts',
    },
  },
  create({ report }) {
    /** The ways through a function that lead past an `await`. */
    const late = new Set()
    /** The functions around the code, each with the ways on which it is just now. */
    const around = []
    const calls = []
    const isLate = segment => late.has(segment)
    return {
      onCodePathStart(path, node) {
        around.push({ name: getFunctionName(node), ways: new Set() })
        if (isLater(node)) late.add(path.initialSegment)
      },
      onCodePathEnd: () => void around.pop(),
      onCodePathSegmentStart(segment) {
        around.at(-1).ways.add(segment)
        if (segment.prevSegments.some(isLate)) late.add(segment)
      },
      onCodePathSegmentEnd: segment => void around.at(-1).ways.delete(segment),
      'AwaitExpression:exit': () => around.at(-1).ways.forEach(segment => late.add(segment)),
      CallExpression(node) {
        const { callee } = node
        const name = getName(callee)
        const isOwn = callee.type === 'Identifier' || callee.object?.type === 'ThisExpression'
        const isAction = BEGINS.test(name)
        if (isLoad(node) || !(isAction || isOwn)) return
        const { name: by, ways } = around.at(-1)
        calls.push({ node, name, isAction, by, isLate: [...ways].some(isLate) })
      },
      'Program:exit'() {
        const begun = new Set()
        const begins = call => call.isAction || begun.has(call.name)
        for (let size = -1; size < begun.size;) {
          size = begun.size
          for (const call of calls) if (call.by && begins(call)) begun.add(call.by)
        }
        for (const call of calls) if (call.isLate && begins(call)) report({ node: call.node, messageId: 'late' })
      },
    }
  },
}
