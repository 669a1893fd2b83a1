import { createLateRule, getName } from './late.js'

const isModelRef = (node, name) =>
  node.type === 'Program'
    ? node.body
        .flatMap(({ declarations = [] }) => declarations)
        .some(({ id, init }) => id.name === name && getName(init?.callee ?? {}) === 'defineModel')
    : isModelRef(node.parent, name)

/**
 * Reports values that a component emits, or assigns to a model, only after an `await`, for example once a photo has been
 * read. If the screen has closed by then, nobody receives the value.
 */
export default createLateRule(
  'This value is lost if the screen closes before it is there. Pass on its promise at once, without `await`: see app/global/ui/form/form-fields.vue',
  ({ parent, callee, arguments: values, left }) =>
    callee
      ? callee.name === 'emit' && values.length > 1
      : getName(left) === 'value' && isModelRef(parent, left.object.name),
)
