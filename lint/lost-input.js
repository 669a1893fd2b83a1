import { getName } from './late.js'

const FIELDS =
  /^(textarea|input|textfield|growingtext|richbox|keyboardbar|commentbar|markupfield|selectfield|datefield)$/

const isSearchForm = ({ startTag }) =>
  startTag?.attributes.some(({ key, value }) => key.name === 'role' && value?.value === 'search')

const getAncestors = ({ parent }) => (parent?.type === 'VElement' ? [parent, ...getAncestors(parent)] : [])

/**
 * Reports fields whose value is stored only in a `ref` of their component. What the member has entered there would be lost
 * as soon as the window, the screen or the app closes.
 */
export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      lost: 'What members enter here is lost when the screen or the app closes. Use `openForm`, `EditText` or `useDraft`, or call `keepEntered`: see app/global/visit/.',
    },
  },
  create({ report, sourceCode }) {
    const { body } = sourceCode.ast
    const isLocalRef = ({ name }) =>
      body
        .flatMap(({ declarations = [] }) => declarations)
        .some(({ id, init }) => id.name === name && getName(init?.callee ?? {}) === 'ref')
    const isKept = /\bkeepEntered\(/.test(sourceCode.text)

    return sourceCode.parserServices.defineTemplateBodyVisitor({
      "VAttribute[directive=true][key.name.name='model']"({ parent, value }) {
        const field = parent.parent
        const isSafe = getAncestors(field).some(element => isSearchForm(element) || element.rawName === 'EditText')
        if (!isKept && !isSafe && FIELDS.test(field.name) && value?.expression && isLocalRef(value.expression))
          report({ node: field, messageId: 'lost' })
      },
    })
  },
}
