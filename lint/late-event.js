import { findLate, getName } from './late.js'

const isModel = (node, name) =>
  node.type === 'Program'
    ? node.body
        .flatMap(({ declarations = [] }) => declarations)
        .some(({ id, init }) => id.name === name && getName(init?.callee ?? {}) === 'defineModel')
    : isModel(node.parent, name)

/**
 * A component's events end with it. What it would tell after a wait, such as a photo that was being read, is lost when its
 * screen has closed meanwhile.
 */
export default findLate(
  'This reaches nobody once the screen has closed. Tell the promise at once: see app/global/ui/form/form-fields.vue',
  ({ parent, callee, arguments: told, left }) =>
    callee ? callee.name === 'emit' && told.length > 1 : getName(left) === 'value' && isModel(parent, left.object.name),
)
