import { readText } from '@/global/request/values'
import { replaceFormTags } from '@/global/text/markup'
import { type Mention, replaceText, toMentionText, type MentionText } from './mention-text'

/** A small picture that is typed as a few characters, such as ":)". */
export interface Emoticon {
  title: string
  /** The characters that are typed for it. */
  text: string
  /** The picture's address. */
  image: string
}

const getFileName = (address: unknown) => readText(address).split('/').at(-1)

/**
 * Finds the end of a line. That's a <br>, with the line break that the site adds to it, or the end of a paragraph or a list
 * item that isn't the end of the text.
 */
const LINE_END = /<br\b[^>]*>\r?\n?|<\/(?:p|div|li)>\s*(?=\S)/gi

/** Turns the HTML of a post back into what its author typed. */
export function readPost(html: string, emoticons: Emoticon[]): MentionText {
  // In a `template`, pictures aren't loaded and scripts don't run.
  const content = document.createElement('template')
  content.innerHTML = replaceFormTags(html).replace(LINE_END, '\n')
  let written = toMentionText()
  const append = (text: string, mention?: Mention) => {
    const end = written.text.length
    written = replaceText(written, end, end, text, mention)
  }
  const appendNode = (node: Node) => {
    if (node instanceof Text) return append(node.data)
    if (node instanceof HTMLImageElement) return append(findEmoticonText(node, emoticons))
    const mention = node instanceof Element && readMention(node)
    if (mention) append(mention.title, mention)
    else node.childNodes.forEach(appendNode)
  }
  appendNode(content.content)
  return written
}

/** Returns what is typed for an emoticon, or an empty text for any other picture. */
function findEmoticonText(picture: Element, emoticons: Emoticon[]): string {
  const name = getFileName(picture.getAttribute('src'))
  return emoticons.findLast(({ image }) => name && getFileName(image) === name)?.text ?? ''
}

/** Returns the mentioned member or group if the element is a link to one. Such links have their address in `ng-url`. */
function readMention(element: Element): Mention | undefined {
  const [, type, id] = /^#\/app\/(\w+)\/(\d+)$/.exec(element.getAttribute('ng-url') ?? '') ?? []
  return type && id ? { type, id, title: cleanTitle(element.textContent!) } : undefined
}

/**
 * Cleans the name of a mentioned member or group. Removes tokens such as "[/x]", which would end the mention, and the
 * invisible character that names have in older posts.
 */
export const cleanTitle = (title: string): string => title.replace(/\uFEFF|\[\/?x\b[^\]]*\]/g, '')
