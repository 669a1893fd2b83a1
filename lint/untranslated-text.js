const getName = node => node?.name ?? node?.value

/** Returns the elements of an array, also if it has a type, as in `[…] as const`, or is inside of `computed`. */
function getArrayElements(node) {
  if (node?.type === 'ArrayExpression') return node.elements
  return node ? getArrayElements(node.body ?? node.arguments?.[0] ?? node.expression) : []
}

const isEnglishText = ({ type, value }) => type === 'Literal' && /^[A-Z][a-z]/.test(value)

/** Reports templates that show an English text from an array of the same file without translating it. */
export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: { untranslated: 'This text is in English. Translate it here: t({{text}})' },
  },
  create({ report, sourceCode }) {
    const constants = sourceCode.ast.body.flatMap(({ declarations = [] }) => declarations)
    const holdsTexts = (array, field) =>
      getArrayElements(constants.find(({ id }) => id.name === array)?.init)
        .flatMap(row => row?.properties ?? [])
        .some(({ key, value }) => getName(key) === field && isEnglishText(value))

    /** Finds the `v-for` around this element that declares the variable `name`, and returns the name of its array. */
    function findLoopArray(element, name) {
      if (!element) return
      const loop = element.variables?.some(({ id }) => id.name === name)
        ? element.startTag.attributes.find(({ key }) => key.name.name === 'for')
        : undefined
      return loop ? getName(loop.value.expression?.right) : findLoopArray(element.parent, name)
    }

    return sourceCode.parserServices.defineTemplateBodyVisitor({
      'VElement > VExpressionContainer': ({ expression, parent }) => {
        const name = getName(expression?.object ?? expression)
        const field = getName(expression?.property ?? expression)
        const array = name && findLoopArray(parent, name)
        if (array && holdsTexts(array, field))
          report({ node: expression, messageId: 'untranslated', data: { text: sourceCode.getText(expression) } })
      },
    })
  },
}
