const getName = node => node?.name ?? node?.value

/** The rows of a table that stands in the script, with or without a type, perhaps inside of `computed`. */
function getRows(node) {
  if (node?.type === 'ArrayExpression') return node.elements
  return node ? getRows(node.body ?? node.arguments?.[0] ?? node.expression) : []
}

const isText = ({ type, value }) => type === 'Literal' && /^[A-Z][a-z]/.test(value)

/** In tables the app's own texts are in English. This finds those that a template shows as they stand there. */
export default {
  meta: {
    type: 'problem',
    schema: [],
    messages: { asItIs: 'Whoever draws a table translates its texts: t({{text}}).' },
  },
  create({ report, sourceCode }) {
    const constants = sourceCode.ast.body.flatMap(({ declarations = [] }) => declarations)
    const holdsTexts = (table, field) =>
      getRows(constants.find(({ id }) => id.name === table)?.init)
        .flatMap(row => row?.properties ?? [])
        .some(({ key, value }) => getName(key) === field && isText(value))

    /** The table that the variable of a `v-for` goes through. */
    function findTable(element, name) {
      if (!element) return
      const loop = element.variables?.some(({ id }) => id.name === name)
        ? element.startTag.attributes.find(({ key }) => key.name.name === 'for')
        : undefined
      return loop ? getName(loop.value.expression?.right) : findTable(element.parent, name)
    }

    return sourceCode.parserServices.defineTemplateBodyVisitor({
      'VElement > VExpressionContainer': ({ expression, parent }) => {
        const name = getName(expression?.object ?? expression)
        const field = getName(expression?.property ?? expression)
        const table = name && findTable(parent, name)
        if (table && holdsTexts(table, field))
          report({ node: expression, messageId: 'asItIs', data: { text: sourceCode.getText(expression) } })
      },
    })
  },
}
