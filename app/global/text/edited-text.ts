import { toMediaAddress, toSafeAddress } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { allowedTags, createCleaner, withoutPlayers } from './clean'
import { dropBlankMarkup } from './edited'
import { describeFrame } from './frames'
import { escapeHTML, plainText, ensureMarkup, limitAccents, replaceFormTags } from './markup'
import { type Piece, parseMarkup } from './pieces'

/*
 * A text with markup that the member is editing in a text box. The box shows its words, links and pictures, and a small block
 * with a name for each thing that it can't show, such as a video. The original markup is kept here as text, so it can do no
 * harm, and each element in the box has a key to its own markup, `data-kept`. Whatever the member doesn't change goes back to
 * the site exactly as it came.
 */

/** Elements that the text box shows as a `<div>`. */
const paragraphs = new Set(
  'address article aside details fieldset footer form header main nav section summary'.split(' '),
)
/** What nobody sees in a text. The box shows nothing in its place, and the edited text has it again. */
const invisible = new Set('#comment base link meta noscript script style template title'.split(' '))
/** What a text shows, but the text box can't. */
const otherContent = new Set('button canvas input math meter progress select svg textarea'.split(' '))
/** The comments with which the site's editors divide a text into pages. */
const pageBreak = /^\s*(?:pagebreak|nextpage|more)\s*$/

/** Returns what the text box shows in place of something that it can't show, for example "Video". */
function getPlaceholderText(node: Node): string | undefined {
  const name = node.nodeName.toLowerCase()
  if (name === '#comment') return pageBreak.test((node as Comment).data) ? t('Page break') : undefined
  if (name === 'video') return t('Video')
  if (name === 'audio') return t('Sound')
  if (otherContent.has(name)) return t('Other content')
  if (!/^(?:iframe|embed|object)$/.test(name)) return
  const element = node as Element
  return describeFrame(element.getAttribute('src') ?? element.getAttribute('data'))
}

const toTemplate = (html: string) => Object.assign(document.createElement('template'), { innerHTML: html })
/** A document in which no picture loads and no script runs. */
const inert = toTemplate('').content.ownerDocument

function toHtml(node: Node): string {
  const parent = inert.createElement('div')
  parent.append(inert.importNode(node, true))
  return parent.innerHTML
}

/** Returns the tags of an element as a browser writes them. */
function getOriginalTags(element: Element): OriginalTags {
  const html = toHtml(element.cloneNode(false))
  const end = `</${element.localName}>`
  return html.endsWith(end) ? { start: html.slice(0, -end.length), end } : { start: html, end: '' }
}

/**
 * Returns the markup of an element that isn't from the original text, because the member has pasted it, or the browser has
 * added it while they were typing. Its style is removed.
 */
function serializeWithoutStyles(element: Element, content: string): string {
  if (/^(?:span|font)$/.test(element.localName)) return content
  const bare = inert.importNode(element, false) as Element
  for (const name of ['style', 'contenteditable', 'data-kept', 'aria-label']) bare.removeAttribute(name)
  if (bare.className !== 'emojioneemoji') bare.removeAttribute('class')
  const { start, end } = getOriginalTags(bare)
  return start + content + end
}

/** Returns the name of the element that the text box shows for an element of the text. */
function toDisplayedTagName(name: string): string {
  if (allowedTags.has(name)) return name
  return paragraphs.has(name) ? 'div' : 'span'
}

/** Whether the browser had to repair the markup, so that the nodes in `content` aren't those in `pieces`. */
const wasRepaired = ({ childNodes }: Node, pieces: Piece[]) =>
  childNodes.length !== pieces.length || pieces.some(({ name }, i) => name !== childNodes[i]!.nodeName.toLowerCase())

/** Returns the full address of a picture, unless it only leads to a file on one device or in an e-mail. */
function readPictureAddress(picture: Element): string | undefined {
  const address = toMediaAddress(picture.getAttribute('src'))
  return address && /^(?:https?|data):/.test(address) ? address : undefined
}

/** Copies the attributes that matter for reading the text. None of them can change how the app looks. */
function copySafeAttributes(from: Element, to: Element) {
  for (const name of ['alt', 'colspan', 'dir', 'rowspan', 'start'])
    if (from.hasAttribute(name)) to.setAttribute(name, from.getAttribute(name)!)
  const link = from.localName === 'a' && toSafeAddress(from.getAttribute('external-url') ?? from.getAttribute('href'))
  if (link) to.setAttribute('href', link)
  const picture = from.localName === 'img' && readPictureAddress(from)
  if (picture) to.setAttribute('src', picture)
  if (!from.classList.contains('emojioneemoji')) return
  to.className = 'emojioneemoji'
  // Without a name, a screen reader would skip the emoticon or read its address.
  if (!from.getAttribute('alt')) to.setAttribute('aria-label', t('Emoticon'))
}

/** Some original markup, and what the text box shows for it. Once the box shows something else, it has been edited. */
interface Original {
  source: string
  shown: string
}

/** The original tags of an element that the text box shows. */
interface OriginalTags {
  start: string
  end: string
  /** The markup between the tags, and what the browser has shown instead. Undefined if the browser had nothing to repair. */
  repaired?: Original
}

/** Some programs wrap all that is copied in a `<b>` with a style that says it isn't bold. */
function unwrapIfNotBold(element: Element) {
  const { fontWeight } = (element as HTMLElement).style
  if (fontWeight === 'normal' || fontWeight === '400') element.replaceWith(...element.childNodes)
}
/** Removes a picture that nobody else could load, such as one from an e-mail. */
function removeUnreachablePicture(picture: Element) {
  if (picture.hasAttribute('src') && !readPictureAddress(picture)) picture.remove()
}

/** Removes players and everything harmful from pasted markup. The keys in `data-kept` stay. */
const clean = createCleaner({ ...withoutPlayers, B: unwrapIfNotBold, IMG: removeUnreachablePicture }, 'data-kept')
/** Counted over all texts, so that what is pasted from another text isn't taken for a part of this one. */
let keyCount = 0
const createKey = () => String(++keyCount)

/** The text in the box. `fillBox` comes first, then `getEditedSource` after each change. */
export class EditedText {
  /** The original tags of each element that the box shows, by its `data-kept`. */
  private readonly tags = new Map<string, OriginalTags>()
  /** The whole markup of each element that the box can't show. Its key is in a block's `data-kept`, or in a comment. */
  private readonly hidden = new Map<string, string>()
  /** The original markup of each text between the tags, such as "Tom&nbsp;&amp;&nbsp;Jerry". */
  private readonly texts = new WeakMap<Text, Original>()
  private whole: Original = { source: '', shown: '' }

  constructor(private readonly box: Element) {}

  /** Fills the box. The text isn't editable if it has words, but none that the box can show. */
  fillBox(source: string): { isEditable: boolean } {
    const html = ensureMarkup(source)
    const drawn = replaceFormTags(html)
    // Both have the same length. So the positions found in `drawn` also lead to the original markup in `html`.
    this.fillElement(this.box, toTemplate(drawn).content, html, parseMarkup(drawn))
    this.whole = { source, shown: this.box.innerHTML }
    return { isEditable: !!this.box.textContent || !plainText(html) }
  }

  /** Returns the edited text. All that the member hasn't changed is exactly as it came. */
  getEditedSource(): string {
    const { source, shown } = this.whole
    if (this.box.innerHTML === shown) return source
    return dropBlankMarkup(this.toInnerSource(this.box))
  }

  /** Makes markup from the clipboard safe to paste. What was cut out of this text gets its original markup back. */
  cleanPasted(pasted: string): string {
    const template = toTemplate(clean(pasted))
    for (const element of template.content.querySelectorAll<HTMLElement>('[data-kept]')) {
      const key = element.dataset.kept!
      if (this.hidden.has(key)) element.setAttribute('contenteditable', 'false')
      else if (!this.tags.has(key)) element.removeAttribute('data-kept')
    }
    return template.innerHTML
  }

  /** Fills `target` with what the box shows for the nodes in `content`. */
  private fillElement(target: Element, content: Node, html: string, pieces: Piece[] = []) {
    const originals = wasRepaired(content, pieces) ? [] : pieces
    target.replaceChildren(...Array.from(content.childNodes, (node, i) => this.createBoxNode(node, html, originals[i])))
  }

  /** Returns what the box shows for a node. `piece` is the node's place in `html`, if the browser hasn't repaired it. */
  private createBoxNode(node: Node, html: string, piece?: Piece): Node {
    const source = piece && html.slice(piece.start, piece.end)
    if (node instanceof Text) {
      const text = document.createTextNode(limitAccents(node.data))
      if (source) this.texts.set(text, { source, shown: text.data })
      return text
    }
    const label = getPlaceholderText(node)
    const isInvisible = invisible.has(node.nodeName.toLowerCase())
    if (!label && !isInvisible) return this.createBoxElement(node as Element, html, piece)
    const key = createKey()
    this.hidden.set(key, source ?? toHtml(node))
    // A comment marks the place of an invisible element.
    if (!label) return document.createComment(key)
    // Of all comments only a page break has a label. It stands on a line of its own.
    const block = document.createElement(node instanceof Comment ? 'div' : 'span')
    block.dataset.kept = key
    block.setAttribute('contenteditable', 'false')
    block.textContent = label
    // In a text that is copied from the box, the label then stands on a line of its own, too.
    if (node instanceof Comment) block.append(document.createElement('br'))
    return block
  }

  private createBoxElement(from: Element, html: string, piece?: Piece): Element {
    const element = document.createElement(toDisplayedTagName(from.localName))
    copySafeAttributes(from, element)
    this.fillElement(element, from, html, piece?.inner)
    const tags: OriginalTags = piece
      ? { start: html.slice(piece.start, piece.innerStart), end: html.slice(piece.innerEnd, piece.end) }
      : getOriginalTags(from)
    if (piece && wasRepaired(from, piece.inner))
      tags.repaired = { source: html.slice(piece.innerStart, piece.innerEnd), shown: element.innerHTML }
    element.dataset.kept = createKey()
    this.tags.set(element.dataset.kept, tags)
    return element
  }

  private toInnerSource = (element: Element): string => Array.from(element.childNodes, this.toSource).join('')

  private toSource = (node: Node): string => {
    if (node instanceof Text) {
      const text = this.texts.get(node)
      return text?.shown === node.data ? text.source : escapeHTML(node.data)
    }
    // A comment in the box stands for an invisible element (see `createBoxNode`). Any other comment is left out.
    const key = (node instanceof Comment ? node.data : (node as HTMLElement).dataset.kept) ?? ''
    const hidden = this.hidden.get(key)
    if (hidden !== undefined) return hidden
    if (!(node instanceof HTMLElement)) return ''
    const tags = this.tags.get(key)
    if (!tags) return serializeWithoutStyles(node, this.toInnerSource(node))
    const { start, end, repaired } = tags
    const content = repaired?.shown === node.innerHTML ? repaired.source : this.toInnerSource(node)
    return start + content + end
  }
}
