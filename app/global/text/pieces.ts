/** Part of some markup as it was written: an element, a comment or the text between them, by the places in the markup. */
export interface Piece {
  /** As a node of a page has it: "p", "#text", "#comment". */
  name: string
  start: number
  end: number
  /** What is within an element, and from where to where. */
  inner: Piece[]
  from: number
  to: number
}

const token =
  /<!--.*?(?:-->|$)|<(script|style|textarea|title)\b.*?(?:<\/\1\s*>|$)|<(\/?)([a-z][^\s/>]*)(?:"[^"]*(?:"|$)|'[^']*(?:'|$)|[^'">]+)*(?:>|$)|[^<]+|</gis

/** No honest text goes deeper. What follows is taken for the rest of what is open there. */
const DEEPEST = 200

const single = new Set('area base br col embed hr img input link meta param source track wbr'.split(' '))

/** Reads markup as it was written. A browser would also mend it, so what it makes of it may differ. */
export function readPieces(html: string): Piece[] {
  const root: Piece = { name: '', start: 0, end: html.length, inner: [], from: 0, to: html.length }
  const open = [root]
  const count: Record<string, number> = {}
  for (const { 0: text, 1: whole, 2: slash, 3: tag, index: start } of html.matchAll(token)) {
    const { inner } = open.at(-1)!
    const end = start + text.length
    const name = (whole ?? tag)?.toLowerCase() ?? (text.startsWith('<!--') ? '#comment' : '#text')
    if (slash) {
      // Looking for one that isn't there could take long.
      if (!count[name]) continue
      const closed = open.findLastIndex(piece => piece.name === name)
      for (const piece of open.splice(closed)) {
        Object.assign(piece, { to: start, end: piece.name === name ? end : start })
        count[piece.name]!--
      }
      continue
    }
    const last = inner.at(-1)
    if (name === '#text' && last?.name === name && last.end === start) last.end = end
    else inner.push({ name, start, end, inner: [], from: end, to: end })
    if (!tag || single.has(name)) continue
    open.push(Object.assign(inner.at(-1)!, { end: html.length, to: html.length }))
    count[name] = (count[name] ?? 0) + 1
    if (open.length > DEEPEST) break
  }
  return root.inner
}

/** Cut in two, nobody sees it. */
const wrappers = new Set('article center div font main section span'.split(' '))

/** Long markup in parts that can be drawn one after another, each of about so many characters. */
export function toParts(html: string, size: number): string[] {
  if (html.length <= size) return [html]
  const parts: string[] = []
  let part = ''
  const finish = () => {
    if (part) parts.push(part)
    part = ''
  }
  const add = (pieces: Piece[], around: string[]) => {
    for (const { name, start, end, from, inner } of pieces) {
      if (end - start > size && wrappers.has(name) && around.length < 5) {
        finish()
        add(inner, [...around, html.slice(start, from)])
        finish()
      } else {
        part = (part || around.join('')) + html.slice(start, end)
        if (part.length > size) finish()
      }
    }
  }
  add(readPieces(html), [])
  finish()
  return parts
}
