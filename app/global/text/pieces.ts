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

const token =
  /<!--.*?(?:-->|$)|<(script|style|textarea|title)\b.*?(?:<\/\1\s*>|$)|<(\/?)([a-z][^\s/>]*)(?:"[^"]*(?:"|$)|'[^']*(?:'|$)|[^'">]+)*(?:>|$)|[^<]+|</gis

/** If elements are nested deeper than this, the rest of the text isn't parsed. No normal text has so many levels. */
const DEEPEST = 200

const voidElements = new Set('area base br col embed hr img input link meta param source track wbr'.split(' '))

const blocks =
  'address article aside blockquote center details div dl fieldset figcaption figure footer form h1 h2 h3 h4 h5 h6 header ' +
  'hr main nav ol p pre section table ul'

/** Elements that may lack a closing tag, each with those that end it where they begin: a `<p>` ends at the next `<div>`. */
const endedBy: Record<string, Set<string>> = Object.fromEntries(
  Object.entries({ p: blocks, li: 'li', dt: 'dt dd', dd: 'dt dd', td: 'td th tr', th: 'td th tr', tr: 'tr' }).map(
    ([name, next]) => [name, new Set(next.split(' '))],
  ),
)

/** Parses markup just as it was written. A browser may find other elements in it, because it also repairs mistakes. */
export function parseMarkup(html: string): Piece[] {
  const root: Piece = { name: '', start: 0, end: html.length, inner: [], innerStart: 0, innerEnd: html.length }
  const open = [root]
  const count: Record<string, number> = {}
  const isInnermostOpen = (name: string) => open.at(-1)!.name === name
  const addPiece = (name: string, start: number, innerStart: number, isOpen: boolean) => {
    const piece = { name, start, innerStart, innerEnd: innerStart, end: innerStart, inner: [] }
    open.at(-1)!.inner.push(piece)
    if (!isOpen) return
    open.push(Object.assign(piece, { innerEnd: html.length, end: html.length }))
    count[name] = (count[name] ?? 0) + 1
  }
  /** Ends the last open element of this name, and all that are still open inside it. */
  const closeElement = (name: string, innerEnd: number, end: number) => {
    for (const piece of open.splice(open.findLastIndex(piece => piece.name === name))) {
      Object.assign(piece, { innerEnd, end: piece.name === name ? end : innerEnd })
      count[piece.name]!--
    }
  }

  for (const { 0: text, 1: whole, 2: slash, 3: tag, index: start } of html.matchAll(token)) {
    const end = start + text.length
    const name = (whole ?? tag)?.toLowerCase() ?? (text.startsWith('<!--') ? '#comment' : '#text')
    if (slash) {
      if (count[name]) closeElement(name, start, end)
      // A closing tag without an element. Browsers ignore it or add an empty element, so `EditedText` must notice that
      // this markup differs from what the box shows. It does, because no node has a name with a slash.
      else addPiece('/' + name, start, end, false)
      continue
    }
    while (endedBy[open.at(-1)!.name]?.has(name)) closeElement(open.at(-1)!.name, start, start)
    if (name === 'tr' && isInnermostOpen('table')) addPiece('tbody', start, start, true)
    const last = open.at(-1)!.inner.at(-1)
    if (name === '#text' && last?.name === name && last.end === start)
      Object.assign(last, { innerStart: end, innerEnd: end, end })
    else addPiece(name, start, end, !!tag && !voidElements.has(name))
    if (open.length > DEEPEST) break
  }
  return root.inner
}

/** Elements that look the same if they are split in two. */
const wrappers = new Set('article center div font main section span'.split(' '))

/** Cuts long markup into parts of about `roughSize` characters, which can be drawn one after another. */
export function splitMarkup(html: string, roughSize: number): string[] {
  if (html.length <= roughSize) return [html]
  const parts: string[] = []
  let part = ''
  const storePart = () => {
    if (part) parts.push(part)
    part = ''
  }
  const addInParts = (pieces: Piece[], outerTags: string[]) => {
    for (const { name, start, end, innerStart, inner } of pieces) {
      if (end - start > roughSize && wrappers.has(name) && outerTags.length < 5) {
        storePart()
        addInParts(inner, [...outerTags, html.slice(start, innerStart)])
        storePart()
      } else {
        part = (part || outerTags.join('')) + html.slice(start, end)
        if (part.length > roughSize) storePart()
      }
    }
  }
  addInParts(parseMarkup(html), [])
  storePart()
  return parts
}
