export const getName = ({ name, property }) => name ?? property?.name
const getFunctionName = node => getName(node?.id ?? node?.parent?.key ?? node?.parent?.id ?? {})

/** `found.then(() => …)`, `setTimeout(() => …)` and their like run it later. */
const isLater = ({ parent }) =>
  parent?.type === 'CallExpression' && /^(then|finally|setTimeout|nextTick)$/.test(getName(parent.callee))

/**
 * Makes a rule that finds what begins only after something was waited for, also by way of another function in the same
 * file. `isBegin` tells it by its call or assignment, and `isLong` what one may leave the screen during.
 */
export const findLate = (late, isBegin, isLong = () => true) => ({
  meta: { type: 'problem', schema: [], messages: { late } },
  create({ report }) {
    /** The ways through a function that lead past an `await`. */
    const late = new Set()
    /** The functions around the code, each with the ways on which it is just now. */
    const around = []
    const steps = []
    const isLate = segment => late.has(segment)
    const note = (node, name) => {
      const { name: by, ways } = around.at(-1)
      steps.push({ node, name, isBegin: isBegin(node), by, isLate: [...ways].some(isLate) })
    }
    return {
      onCodePathStart(path, node) {
        around.push({ name: getFunctionName(node), ways: new Set() })
        if (isLater(node) && isLong(node.parent.callee.object)) late.add(path.initialSegment)
      },
      onCodePathEnd: () => void around.pop(),
      onCodePathSegmentStart(segment) {
        around.at(-1).ways.add(segment)
        if (segment.prevSegments.some(isLate)) late.add(segment)
      },
      onCodePathSegmentEnd: segment => void around.at(-1).ways.delete(segment),
      'AwaitExpression:exit': ({ argument }) =>
        isLong(argument) && around.at(-1).ways.forEach(segment => late.add(segment)),
      CallExpression(node) {
        const { callee } = node
        const isOwn = callee.type === 'Identifier' || callee.object?.type === 'ThisExpression'
        note(node, isOwn && getName(callee))
      },
      'AssignmentExpression:exit': node => note(node),
      'Program:exit'() {
        const begun = new Set()
        const begins = step => step.isBegin || begun.has(step.name)
        for (let size = -1; size < begun.size;) {
          size = begun.size
          for (const step of steps) if (step.by && begins(step)) begun.add(step.by)
        }
        for (const step of steps) if (step.isLate && begins(step)) report({ node: step.node, messageId: 'late' })
      },
    }
  },
})
