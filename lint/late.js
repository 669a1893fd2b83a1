/** Returns the name of a variable, or of the last property in an expression: "send" for `this.send`. */
export const getName = ({ name, property }) => name ?? property?.name
const getFunctionName = node => getName(node?.id ?? node?.parent?.key ?? node?.parent?.id ?? {})

/** True for a callback that runs later, as in `found.then(() => …)` and `setTimeout(() => …)`. */
const isLateCallback = ({ parent }) =>
  parent?.type === 'CallExpression' && /^(then|finally|setTimeout|nextTick)$/.test(getName(parent.callee))

/**
 * Creates an ESLint rule about certain calls and assignments, the targets. It reports those that run only after an `await`,
 * in a `then` or after a timer. If a function of the same file contains a target, late calls of that function are reported,
 * and the message names it.
 *
 * `isTarget` picks the targets. `isLong` picks the awaited expressions that count, which are all by default.
 */
export const createAfterAwaitRule = (message, isTarget, isLong = () => true) => ({
  meta: { type: 'problem', schema: [], messages: { late: `{{place}}${message}` } },
  create({ report }) {
    /** The code path segments that come after an `await`. */
    const late = new Set()
    /** The functions that contain the current node, outermost first, each with its current code path segments. */
    const around = []
    /** All calls and assignments in the file. `by` is the name of the function that contains one. */
    const steps = []
    const isLate = segment => late.has(segment)
    const addStep = (node, name) => {
      const { name: by, segments } = around.at(-1)
      steps.push({ node, name, isTarget: isTarget(node), by, isLate: [...segments].some(isLate) })
    }
    return {
      onCodePathStart(path, node) {
        around.push({ name: getFunctionName(node), segments: new Set() })
        if (isLateCallback(node) && isLong(node.parent.callee.object)) late.add(path.initialSegment)
      },
      onCodePathEnd: () => void around.pop(),
      onCodePathSegmentStart(segment) {
        around.at(-1).segments.add(segment)
        if (segment.prevSegments.some(isLate)) late.add(segment)
      },
      onCodePathSegmentEnd: segment => void around.at(-1).segments.delete(segment),
      'AwaitExpression:exit': ({ argument }) =>
        isLong(argument) && around.at(-1).segments.forEach(segment => late.add(segment)),
      CallExpression(node) {
        const { callee } = node
        const isOwn = callee.type === 'Identifier' || callee.object?.type === 'ThisExpression'
        addStep(node, isOwn && getName(callee))
      },
      'AssignmentExpression:exit': node => addStep(node),
      'Program:exit'() {
        /**
         * The functions that lead to a target, directly or by calling another one that does. Maps the name of each to
         * the name of the function that contains the target.
         */
        const targetFunctions = new Map()
        const leadsToTarget = step => step.isTarget || targetFunctions.has(step.name)
        for (let size = -1; size < targetFunctions.size;) {
          size = targetFunctions.size
          for (const step of steps) {
            const { by, name, isTarget } = step
            if (by && !targetFunctions.has(by) && leadsToTarget(step))
              targetFunctions.set(by, isTarget ? by : targetFunctions.get(name))
          }
        }
        for (const step of steps) {
          if (!step.isLate || !leadsToTarget(step)) continue
          const place = step.isTarget ? '' : `In the function \`${targetFunctions.get(step.name)}\`: `
          report({ node: step.node, messageId: 'late', data: { place } })
        }
      },
    }
  },
})
