import { toMediaAddress, toSafeAddress } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { createCleaner, tags } from './clean'
import { blankToEmpty } from './edited'
import { describeFrame } from './frames'
import { escapeHTML, plainText, ensureMarkup, limitAccents, replaceForms } from './markup'
import { type Piece, parseMarkup } from './pieces'

/** Elements that the text box shows as a `<div>`. */
const paragraphs = new Set(
  'address article aside details fieldset footer form header main nav section summary'.split(' '),
)
const invisible = new Set('#comment base link meta noscript script style template title'.split(' '))
const otherContent = new Set('button canvas input math meter progress select svg textarea'.split(' '))
const pageBreak = /^\s*(?:pagebreak|nextpage|more)\s*$/

/** Returns what the text box shows in place of something that it can't show, for example "Video". */
function describeUneditableContent(node: Node): string | undefined {
  const name = node.nodeName.toLowerCase()
  if (name === '#comment') return pageBreak.test((node as Comment).data) ? t('Page break') : undefined
  if (name === 'video') return t('Video')
  if (name === 'audio') return t('Sound')
  if (otherContent.has(name)) return t('Other content')
  if (!/^(?:iframe|embed|object)$/.test(name)) return
  const { src, data } = Object.fromEntries(Array.from((node as Element).attributes, ({ name, value }) => [name, value]))
  return describeFrame(src ?? data)
}

const toTemplate = (html: string) => Object.assign(document.createElement('template'), { innerHTML: html })
/** A document in which no picture loads and no script runs. */
const inert = toTemplate('').content.ownerDocument

function toHtml(node: Node): string {
  const parent = inert.createElement('div')
  parent.append(inert.importNode(node, true))
  return parent.innerHTML
}

function serializeTags(element: Element): [start: string, end: string] {
  const tags = toHtml(element.cloneNode(false))
  const end = `</${element.localName}>`
  return tags.endsWith(end) ? [tags.slice(0, -end.length), end] : [tags, '']
}

/**
 * Returns the markup of an element that isn't from the original text, because the member has pasted it, or the browser has
 * added it while they were typing. Its style is removed.
 */
function serializeAdded(element: Element, content: string): string {
  if (/^(?:span|font)$/.test(element.localName)) return content
  const bare = inert.importNode(element, false) as Element
  for (const name of ['style', 'contenteditable', 'data-kept']) bare.removeAttribute(name)
  if (bare.className !== 'emojioneemoji') bare.removeAttribute('class')
  const [start, end] = serializeTags(bare)
  return start + content + end
}

/** Returns the name of the element that the text box shows for an element of the text. */
function getShownName(name: string): string {
  if (tags.has(name)) return name
  return paragraphs.has(name) ? 'div' : 'span'
}

/** Copies the attributes that matter for reading the text. None of them can change how the app looks. */
function copyAttributes(from: Element, to: Element) {
  for (const name of ['alt', 'colspan', 'dir', 'rowspan', 'start'])
    if (from.hasAttribute(name)) to.setAttribute(name, from.getAttribute(name)!)
  const link = from.localName === 'a' && toSafeAddress(from.getAttribute('external-url') ?? from.getAttribute('href'))
  if (link) to.setAttribute('href', link)
  const picture = from.localName === 'img' && toMediaAddress(from.getAttribute('src'))
  if (picture && /^(?:https?|data):/.test(picture)) to.setAttribute('src', picture)
  if (from.classList.contains('emojioneemoji')) to.className = 'emojioneemoji'
}

/** The original markup of an element that the text box shows. */
interface Original {
  /** Its opening and its closing tag. */
  start: string
  end: string
  /** Set if the browser had to repair the markup between the tags: the original, and what the box shows in its place. */
  repaired?: { source: string; shown: string }
}

const remove = (element: Element) => element.remove()
const clean = createCleaner({ IFRAME: remove, VIDEO: remove, AUDIO: remove }, 'data-kept')
let count = 0

/**
 * A text with markup that the member is editing in a text box. The box shows its words, links and pictures, and a small
 * block with a name for each thing that it can't show, such as a video. The original markup is kept here as text, so it can
 * do no harm. Whatever the member doesn't change goes back to the site exactly as it came.
 */
export class EditedText {
  private readonly box: Element
  private readonly number = ++count
  /** The original tags of each element, or its whole markup if the box can't show it. The key is its `data-kept`. */
  private readonly originals = new Map<string, Original | string>()
  private readonly texts = new WeakMap<Node, { source: string; shown: string }>()
  private whole = { source: '', shown: '' }

  constructor(box: Element) {
    this.box = box
  }

  /** Fills the box. Returns false if the text has words, but none that the box can show: then it must not be edited. */
  fillBox(source: string): boolean {
    const html = ensureMarkup(source)
    const drawn = replaceForms(html)
    this.fillElement(this.box, toTemplate(drawn).content, html, parseMarkup(drawn))
    this.whole = { source, shown: this.box.innerHTML }
    return !!this.box.textContent || !plainText(html)
  }

  /** Returns the edited text. All that the member hasn't changed is exactly as it came. */
  getEditedSource(): string {
    const { source, shown } = this.whole
    if (this.box.innerHTML === shown) return source
    return blankToEmpty(this.toInnerSource(this.box))
  }

  /** Makes markup from the clipboard safe to paste. What was cut out of this text gets its original markup back. */
  cleanPasted(pasted: string): string {
    const template = toTemplate(clean(pasted))
    for (const element of template.content.querySelectorAll<HTMLElement>('[data-kept]')) {
      const original = this.originals.get(element.dataset.kept!)
      if (typeof original === 'string') element.setAttribute('contenteditable', 'false')
      else if (!original) element.removeAttribute('data-kept')
    }
    return template.innerHTML
  }

  private storeOriginal(original: Original | string): string {
    const mark = `${this.number}-${this.originals.size}`
    this.originals.set(mark, original)
    return mark
  }

  /** Fills `target` with copies of the nodes in `content`. Returns true if `pieces` has the original markup of each node. */
  private fillElement(target: Element, content: Node, html: string, pieces: Piece[] = []): boolean {
    const nodes = [...content.childNodes]
    const isMatch =
      nodes.length === pieces.length && nodes.every((node, i) => node.nodeName.toLowerCase() === pieces[i]!.name)
    target.replaceChildren(...nodes.map((node, i) => this.createBoxNode(node, html, isMatch ? pieces[i] : undefined)))
    return isMatch
  }

  private createBoxNode(node: Node, html: string, piece?: Piece): Node {
    const source = piece && html.slice(piece.start, piece.end)
    if (node instanceof Text) {
      const text = document.createTextNode(limitAccents(node.data))
      if (source) this.texts.set(text, { source, shown: text.data })
      return text
    }
    const label = describeUneditableContent(node)
    if (label) {
      // Of all comments only a page break has a label. It stands on a line of its own.
      const element = document.createElement(node instanceof Comment ? 'div' : 'span')
      element.dataset.kept = this.storeOriginal(source ?? toHtml(node))
      element.setAttribute('contenteditable', 'false')
      element.textContent = label
      return element
    }
    // A comment marks the place of an invisible element, so that the edited text has it there again.
    if (invisible.has(node.nodeName.toLowerCase()))
      return document.createComment(this.storeOriginal(source ?? toHtml(node)))
    return this.createBoxElement(node as Element, html, piece)
  }

  private createBoxElement(from: Element, html: string, piece?: Piece): Element {
    const element = document.createElement(getShownName(from.localName))
    copyAttributes(from, element)
    const [start, end] = piece
      ? [html.slice(piece.start, piece.innerStart), html.slice(piece.innerEnd, piece.end)]
      : serializeTags(from)
    const original: Original = { start, end }
    element.dataset.kept = this.storeOriginal(original)
    const wasRepaired = !this.fillElement(element, from, html, piece?.inner)
    if (piece && wasRepaired)
      original.repaired = { source: html.slice(piece.innerStart, piece.innerEnd), shown: element.innerHTML }
    return element
  }

  private toInnerSource = (element: Element): string => Array.from(element.childNodes, this.toSource).join('')

  private toSource = (node: Node): string => {
    if (node instanceof Text) {
      const text = this.texts.get(node)
      return text?.shown === node.data ? text.source : escapeHTML(node.data)
    }
    // A comment in the box stands for an invisible element. See `createBoxNode`.
    const mark = node instanceof Comment ? node.data : (node as HTMLElement).dataset.kept
    const original = this.originals.get(mark ?? '')
    if (typeof original === 'string') return original
    if (!(node instanceof HTMLElement)) return ''
    if (!original) return serializeAdded(node, this.toInnerSource(node))
    const { start, end, repaired } = original
    const content = repaired?.shown === node.innerHTML ? repaired.source : this.toInnerSource(node)
    return start + content + end
  }
}
