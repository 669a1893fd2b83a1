import { getName } from './late.js'

const BOXES =
  /^(textarea|input|textfield|growingtext|richbox|keyboardbar|commentbar|markupfield|selectfield|datefield)$/

const isSearch = ({ startTag }) =>
  startTag?.attributes.some(({ key, value }) => key.name === 'role' && value?.value === 'search')

/** The elements around it, such as one that keeps what is entered in it. */
const getAround = ({ parent }) => (parent?.type === 'VElement' ? [parent, ...getAround(parent)] : [])

/** What stands in a variable of a component ends with that: with the window, the screen, or the app. */
export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      lost: 'What is entered here would be lost. `openForm` and `EditText` keep it, or `useDraft`: see app/global/visit/.',
    },
  },
  create({ report, sourceCode }) {
    const { body } = sourceCode.ast
    const isOwn = ({ name }) =>
      body
        .flatMap(({ declarations = [] }) => declarations)
        .some(({ id, init }) => id.name === name && getName(init?.callee ?? {}) === 'ref')
    const isKept = /\bkeepEntered\(/.test(sourceCode.text)

    return sourceCode.parserServices.defineTemplateBodyVisitor({
      "VAttribute[directive=true][key.name.name='model']"({ parent, value }) {
        const box = parent.parent
        const isSafe = getAround(box).some(element => isSearch(element) || element.rawName === 'EditText')
        if (!isKept && !isSafe && BOXES.test(box.name) && value?.expression && isOwn(value.expression))
          report({ node: box, messageId: 'lost' })
      },
    })
  },
}
