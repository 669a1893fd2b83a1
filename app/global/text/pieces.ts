/** An element, a comment or a text in some markup, and the positions at which it begins and ends there. */
export interface Piece {
  /** The DOM's `nodeName` in lower case: "p", "#text" or "#comment". */
  name: string
  start: number
  end: number
  /** The content of an element, and the positions at which that begins and ends. */
  inner: Piece[]
  innerStart: number
  innerEnd: number
}

const token = new RegExp(
  [
    // A comment.
    '<!--.*?(?:-->|$)',
    // An element that can hold only text, such as `<script>`, up to its closing tag.
    String.raw`<(?<textElement>script|style|textarea|title)\b.*?(?:<\/\k<textElement>\s*>|$)`,
    // Any other tag. It ends at the first ">" outside of quotes.
    String.raw`<(?<slash>\/?)(?<tag>[a-z][^\s/>]*)(?:"[^"]*(?:"|$)|'[^']*(?:'|$)|[^'">]+)*(?:>|$)`,
    // A text, or a "<" that begins none of the others.
    '[^<]+|<',
  ].join('|'),
  'gis',
)

/** If elements are nested deeper than this, the rest of the text isn't parsed. No normal text has so many levels. */
const DEEPEST = 200

const voidElements = new Set('area base br col embed hr img input link meta param source track wbr'.split(' '))

const blocks =
  'address article aside blockquote center details div dl fieldset figcaption figure footer form h1 h2 h3 h4 h5 h6 header ' +
  'hr main nav ol p pre section table ul'

/** Elements that may lack a closing tag, each with those that end it where they begin: a `<p>` ends at the next `<div>`. */
const endedBy = new Map(
  Object.entries({ p: blocks, li: 'li', dt: 'dt dd', dd: 'dt dd', td: 'td th tr', th: 'td th tr', tr: 'tr' }).map(
    ([name, next]) => [name, new Set(next.split(' '))] as const,
  ),
)

/** Puts the pieces of some markup together. They are added in their order, each to the innermost open element. */
class PieceTree {
  readonly root: Piece
  /** The elements that haven't ended yet, each inside the one before it. */
  private readonly open: Piece[]
  /** How many of them have each name. It saves a search for each closing tag, of which a bad text has thousands. */
  private readonly openCount = new Map<string, number>()

  constructor(private readonly length: number) {
    this.root = { name: '', start: 0, end: length, inner: [], innerStart: 0, innerEnd: length }
    this.open = [this.root]
  }

  get depth(): number {
    return this.open.length
  }

  get innermost(): Piece {
    return this.open.at(-1)!
  }

  /** Adds a text, a comment, or an element without content. */
  add(name: string, start: number, end: number): Piece {
    const piece: Piece = { name, start, end, inner: [], innerStart: end, innerEnd: end }
    this.innermost.inner.push(piece)
    return piece
  }

  /** Adds an element that ends with `closeElement`, or else at the end of the markup. */
  openElement(name: string, start: number, innerStart: number): void {
    const element = this.add(name, start, innerStart)
    element.innerEnd = this.length
    element.end = this.length
    this.open.push(element)
    this.openCount.set(name, (this.openCount.get(name) ?? 0) + 1)
  }

  /** Ends the last open element of this name, and all that are still open inside it. Returns false if there is none. */
  closeElement(name: string, innerEnd: number, end: number): boolean {
    if (!this.openCount.get(name)) return false
    const ended = this.open.splice(this.open.findLastIndex(element => element.name === name))
    for (const element of ended) {
      element.innerEnd = innerEnd
      element.end = innerEnd
      this.openCount.set(element.name, this.openCount.get(element.name)! - 1)
    }
    // Only the outermost of them has the closing tag.
    ended[0]!.end = end
    return true
  }
}

/** Parses markup just as it was written. A browser may find other elements in it, because it also repairs mistakes. */
export function parseMarkup(html: string): Piece[] {
  const tree = new PieceTree(html.length)
  for (const { 0: found, index: start, groups } of html.matchAll(token)) {
    const { textElement, slash, tag } = groups!
    const end = start + found.length
    const otherName = found.startsWith('<!--') ? '#comment' : '#text'
    const name = (textElement ?? tag ?? otherName).toLowerCase()
    if (slash) {
      const hasElement = tree.closeElement(name, start, end)
      // Browsers ignore a closing tag without an element, or add an empty element. `EditedText` notices that they have
      // changed the markup, because no node has a name with a slash.
      if (!hasElement) tree.add('/' + name, start, end)
      continue
    }
    while (endedBy.get(tree.innermost.name)?.has(name)) tree.closeElement(tree.innermost.name, start, start)
    // Browsers add the `<tbody>` that most tables lack.
    if (name === 'tr' && tree.innermost.name === 'table') tree.openElement('tbody', start, start)
    const last = tree.innermost.inner.at(-1)
    // A "<" that begins no tag is matched separately, but belongs to the text around it.
    const continuesText = name === '#text' && last?.name === name && last.end === start
    if (continuesText) last.end = end
    else if (tag && !voidElements.has(name)) tree.openElement(name, start, end)
    else tree.add(name, start, end)
    if (tree.depth > DEEPEST) break
  }
  return tree.root.inner
}
