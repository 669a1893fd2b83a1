import { readSource, toOutsideAddress } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { createCleaner, tags } from './clean'
import { blankToEmpty } from './edited'
import { nameFrame } from './frames'
import { escapeHTML, plainText, toHtml, thinAccents, withoutForms } from './markup'
import { type Piece, readPieces } from './pieces'

const paragraphs = new Set(
  'address article aside details fieldset footer form header main nav section summary'.split(' '),
)
const unseen = new Set('#comment base link meta noscript script style template title'.split(' '))
const others = new Set('button canvas input math meter progress select svg textarea'.split(' '))
const pageBreak = /^\s*(?:pagebreak|nextpage|more)\s*$/

/** The name that stands in the box for something that it can't show. */
function nameBlock(node: Node): string | undefined {
  const name = node.nodeName.toLowerCase()
  if (name === '#comment') return pageBreak.test((node as Comment).data) ? t('Page break') : undefined
  if (name === 'video') return t('Video')
  if (name === 'audio') return t('Sound')
  if (others.has(name)) return t('Other content')
  if (!/^(?:iframe|embed|object)$/.test(name)) return
  const { src, data } = Object.fromEntries(Array.from((node as Element).attributes, ({ name, value }) => [name, value]))
  return nameFrame(src ?? data)
}

const parse = (html: string) => Object.assign(document.createElement('template'), { innerHTML: html })
/** A document in which no picture loads and no script runs. */
const inert = parse('').content.ownerDocument

function write(node: Node): string {
  const place = inert.createElement('div')
  place.append(inert.importNode(node, true))
  return place.innerHTML
}

function writeTags(element: Element): [start: string, end: string] {
  const tags = write(element.cloneNode(false))
  const end = `</${element.localName}>`
  return tags.endsWith(end) ? [tags.slice(0, -end.length), end] : [tags, '']
}

/**
 * An element that has come from the clipboard, or was added by the browser while the member was typing. It loses its
 * style.
 */
function writeNew(element: Element, within: string): string {
  if (/^(?:span|font)$/.test(element.localName)) return within
  const bare = inert.importNode(element, false) as Element
  for (const name of ['style', 'contenteditable', 'data-kept']) bare.removeAttribute(name)
  if (bare.className !== 'emojioneemoji') bare.removeAttribute('class')
  const [start, end] = writeTags(bare)
  return start + within + end
}

/** An element that the box shows, with its tags as they stood in the text. */
interface Kept {
  start: string
  end: string
  /** What is between the tags, if the browser had to mend it: as it stood in the text, and as it's shown. */
  within?: { source: string; shown: string }
}

const remove = (element: Element) => element.remove()
const cleanPasted = createCleaner({ IFRAME: remove, VIDEO: remove, AUDIO: remove }, 'data-kept')
let count = 0

/**
 * A text with markup that the member is editing in a box. The box shows its words, links and pictures, and a small
 * block with a name for each thing that it can't show. Everything else is kept here as text, so it can do no harm, and
 * goes back to the site exactly as it came.
 */
export class EditedText {
  private readonly box: Element
  private readonly number = ++count
  /** By the marks in the box: the tags of an element that it shows, or the whole text of one that it doesn't. */
  private readonly kept = new Map<string, Kept | string>()
  private readonly texts = new WeakMap<Node, { source: string; shown: string }>()
  private whole = { source: '', shown: '' }

  constructor(box: Element) {
    this.box = box
  }

  /** Answers false if it has words of which the box shows none. Then it must not be changed. */
  show(source: string): boolean {
    const html = toHtml(source)
    const drawn = withoutForms(html)
    this.draw(this.box, parse(drawn).content, html, readPieces(drawn))
    this.whole = { source, shown: this.box.innerHTML }
    return !!this.box.textContent || !plainText(html)
  }

  /** The text as it stands now. All that the member hasn't changed is exactly as it came. */
  read(): string {
    const { source, shown } = this.whole
    if (this.box.innerHTML === shown) return source
    return blankToEmpty(this.writeWithin(this.box))
  }

  /** Prepares markup from the clipboard for the box. If it was cut out of this text, it comes back as it was. */
  clean(pasted: string): string {
    const template = parse(cleanPasted(pasted))
    for (const element of template.content.querySelectorAll<HTMLElement>('[data-kept]')) {
      const kept = this.kept.get(element.dataset.kept!)
      if (typeof kept === 'string') element.setAttribute('contenteditable', 'false')
      else if (!kept) element.removeAttribute('data-kept')
    }
    return template.innerHTML
  }

  private keep(kept: Kept | string): string {
    const mark = `${this.number}-${this.kept.size}`
    this.kept.set(mark, kept)
    return mark
  }

  /** Fills an element of the box. Answers whether the pieces say where in the text each part of it stood. */
  private draw(place: Element, content: Node, html: string, pieces: Piece[] = []): boolean {
    const nodes = [...content.childNodes]
    const isTold =
      nodes.length === pieces.length && nodes.every((node, i) => node.nodeName.toLowerCase() === pieces[i]!.name)
    place.replaceChildren(...nodes.map((node, i) => this.drawNode(node, html, isTold ? pieces[i] : undefined)))
    return isTold
  }

  private drawNode(node: Node, html: string, piece?: Piece): Node {
    const source = piece && html.slice(piece.start, piece.end)
    if (node instanceof Text) {
      const text = document.createTextNode(thinAccents(node.data))
      if (source) this.texts.set(text, { source, shown: text.data })
      return text
    }
    const block = nameBlock(node)
    if (block) {
      const element = document.createElement(node instanceof Comment ? 'div' : 'span')
      element.dataset.kept = this.keep(source ?? write(node))
      element.setAttribute('contenteditable', 'false')
      element.textContent = block
      return element
    }
    if (unseen.has(node.nodeName.toLowerCase())) return document.createComment(this.keep(source ?? write(node)))
    return this.drawElement(node as Element, html, piece)
  }

  private drawElement(from: Element, html: string, piece?: Piece): Element {
    const { localName } = from
    const element = document.createElement(tags.has(localName) ? localName : paragraphs.has(localName) ? 'div' : 'span')
    // These attributes matter for reading the text, and none can change how the app looks.
    for (const name of ['alt', 'colspan', 'dir', 'rowspan', 'start'])
      if (from.hasAttribute(name)) element.setAttribute(name, from.getAttribute(name)!)
    const link = localName === 'a' && toOutsideAddress(from.getAttribute('external-url') ?? from.getAttribute('href'))
    if (link) element.setAttribute('href', link)
    const picture = localName === 'img' && readSource(from.getAttribute('src'))
    if (picture && /^(?:https?|data):/.test(picture)) element.setAttribute('src', picture)
    if (from.classList.contains('emojioneemoji')) element.className = 'emojioneemoji'

    const [start, end] = piece
      ? [html.slice(piece.start, piece.from), html.slice(piece.to, piece.end)]
      : writeTags(from)
    const kept: Kept = { start, end }
    element.dataset.kept = this.keep(kept)
    const isTold = this.draw(element, from, html, piece?.inner)
    if (piece && !isTold) kept.within = { source: html.slice(piece.from, piece.to), shown: element.innerHTML }
    return element
  }

  private writeWithin = (element: Element): string => Array.from(element.childNodes, this.write).join('')

  private write = (node: Node): string => {
    if (node instanceof Text) {
      const text = this.texts.get(node)
      return text?.shown === node.data ? text.source : escapeHTML(node.data)
    }
    const mark = node instanceof Comment ? node.data : (node as HTMLElement).dataset.kept
    const kept = this.kept.get(mark ?? '')
    if (typeof kept === 'string') return kept
    if (!(node instanceof HTMLElement)) return ''
    if (!kept) return writeNew(node, this.writeWithin(node))
    const { start, end, within } = kept
    return start + (within?.shown === node.innerHTML ? within.source : this.writeWithin(node)) + end
  }
}
