import { createAfterAwaitRule, getName } from './late.js'

const isModelVariable = (node, name) =>
  node.type === 'Program'
    ? node.body
        .flatMap(({ declarations = [] }) => declarations)
        .some(({ id, init }) => id.name === name && getName(init?.callee ?? {}) === 'defineModel')
    : isModelVariable(node.parent, name)

/**
 * Reports components that emit a value, or assign it to a model, after an `await`, for example after reading a photo. If the
 * screen has closed by then, nobody receives the value.
 */
export default createAfterAwaitRule(
  'This value is lost if the screen closes before it is there. Pass on its promise at once, without `await`: see app/global/ui/form/form-fields.vue',
  // A call has a `callee`, and an assignment has a `left` side.
  ({ parent, callee, arguments: values, left }) =>
    callee
      ? callee.name === 'emit' && values.length > 1
      : getName(left) === 'value' && isModelVariable(parent, left.object.name),
)
