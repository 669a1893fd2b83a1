import { findLate, getName } from './late.js'

const WAYS = /^(goBack|goToPage|goToSection|leaveDeleted)$/

const asksIfClosed = test =>
  test?.type === 'LogicalExpression'
    ? asksIfClosed(test.left) || asksIfClosed(test.right)
    : test?.type === 'UnaryExpression' && getName(test.argument) === 'closed'

const isSafe = ({ parent }) => !!parent && (asksIfClosed(parent.test) || isSafe(parent))

/** A late answer must not take the member off another screen. */
export default findLate(
  'The member may have left the screen by now. `goBack` and `goToPage` of its controller do nothing then.',
  node => node.type === 'CallExpression' && WAYS.test(node.callee.name) && !isSafe(node),
  answer => /^(send|change|toggle)$/.test(getName(answer?.callee ?? {})),
)
