import { findLate, getName } from './late.js'

const WAYS = /^(goBack|goToPage|goToSection|leaveDeleted)$/
const SHOWS = /^(askForText|open(Modal|Form|Sheet|Outside)|sayNoScreen|(close|show)Keyboard|focusInPage)$/

const leadsOrShows = ({ name, object }) => WAYS.test(name) || SHOWS.test(name) || object?.name === '$modal'

const asksIfClosed = test =>
  test?.type === 'LogicalExpression'
    ? asksIfClosed(test.left) || asksIfClosed(test.right)
    : test?.type === 'UnaryExpression' && getName(test.argument) === 'closed'

const isSafe = ({ parent }) => !!parent && (asksIfClosed(parent.test) || isSafe(parent))

/** A late answer must not take the member off another screen, nor show anything there. */
export default findLate(
  'The member may have left the screen by now: ask whether it is `closed`. `goBack` and `goToPage` of its controller do.',
  node => node.type === 'CallExpression' && leadsOrShows(node.callee) && !isSafe(node),
  answer => /^(send|change|toggle)$/.test(getName(answer?.callee ?? {})),
)
