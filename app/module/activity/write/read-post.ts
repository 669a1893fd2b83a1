import { readText } from '@/global/request/values'
import { replaceForms } from '@/global/text/markup'
import { replaceText, toMentionText, type MentionText } from './mention-text'

/** A small picture that is typed as a few characters, such as ":)". */
export interface Emoticon {
  title: string
  /** The characters that are typed for it. */
  text: string
  /** The picture's address. */
  image: string
}

const getFileName = (address: unknown) => readText(address).split('/').at(-1)

/** Turns the HTML of a post back into what its author typed, without loading its pictures or running its scripts. */
export function readPost(html: string, emoticons: Emoticon[]): MentionText {
  const content = document.createElement('template')
  // The site has a <br> as well as a line break at the end of each line. Together they count as one.
  content.innerHTML = replaceForms(html).replace(/<br\b[^>]*>\r?\n?|<\/(?:p|div|li)>\s*(?=\S)/gi, '\n')
  let written = toMentionText()
  const appendText = (text: string, mention?: { type: string; id: string }) => {
    const end = written.text.length
    written = replaceText(written, end, end, text, mention && { ...mention, title: text })
  }

  function appendTextOf(node: Node) {
    if (node instanceof Text) appendText(node.data)
    else if (node instanceof HTMLImageElement) appendText(findEmoticonText(node))
    else {
      const [, type, id] = /^#\/app\/(\w+)\/(\d+)$/.exec((node as Element).getAttribute?.('ng-url') ?? '') ?? []
      if (type && id) appendText(cleanTitle(node.textContent!), { type, id })
      else node.childNodes.forEach(appendTextOf)
    }
  }
  const findEmoticonText = (picture: Element) => {
    const name = getFileName(picture.getAttribute('src') ?? '')
    return emoticons.findLast(({ image }) => getFileName(image) === name)?.text ?? ''
  }
  appendTextOf(content.content)
  return written
}

/**
 * Cleans the name of a mentioned member or group. Removes tokens such as "[/x]", which would end the mention, and the
 * invisible character that names have in older posts.
 */
export const cleanTitle = (title: string): string => title.replace(/\uFEFF|\[\/?x\b[^\]]*\]/g, '')
