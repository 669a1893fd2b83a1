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
        /** Returns the name of the function that contains a target: this one, or one that it calls. */
        function findTargetFunction(name, searched = new Set()) {
          if (!name || searched.has(name)) return
          searched.add(name)
          const ownSteps = steps.filter(({ by }) => by === name)
          if (ownSteps.some(({ isTarget }) => isTarget)) return name
          return ownSteps.map(step => findTargetFunction(step.name, searched)).find(Boolean)
        }
        for (const { node, name, isTarget, isLate } of steps) {
          const targetFunction = findTargetFunction(name)
          if (!isLate || !(isTarget || targetFunction)) continue
          const place = isTarget ? '' : `In the function \`${targetFunction}\`: `
          report({ node, messageId: 'late', data: { place } })
        }
      },
    }
  },
})
