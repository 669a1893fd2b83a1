import { createAfterAwaitRule, getName } from './late.js'

const NAVIGATES = /^(goBack|goToPage|openFromMenu|leaveDeletedPage)$/
const SHOWS = /^(askForText|open(Modal|Form|Sheet|Outside)|showMissingScreenToast|(close|show)Keyboard|focusTextBox)$/

const navigatesOrShows = ({ name, object }) => NAVIGATES.test(name) || SHOWS.test(name) || object?.name === '$modal'

const checksClosed = test =>
  test?.type === 'LogicalExpression'
    ? checksClosed(test.left) || checksClosed(test.right)
    : test?.type === 'UnaryExpression' && getName(test.argument) === 'closed'

/** True for code inside an `if` or another condition that checks whether the screen is still open. */
const isInsideClosedCheck = ({ parent }) => !!parent && (checksClosed(parent.test) || isInsideClosedCheck(parent))

/**
 * Reports code that navigates or opens a dialog after the response to a request, without checking that the screen is still
 * open. By then, the member may be on another screen. They would be taken off it, or see a dialog that doesn't belong there.
 */
export default createAfterAwaitRule(
  'The member may have left the screen before this runs. Check `!this.closed` first, or call `goBack` or `goToPage` of the controller, which check it.',
  node => node.type === 'CallExpression' && navigatesOrShows(node.callee) && !isInsideClosedCheck(node),
  awaited => /^(send|changeItem|toggle)$/.test(getName(awaited?.callee ?? {})),
)
