import { readText } from '@/global/request/values'
import { withoutForms } from '@/global/text/markup'
import { replace, toWritten, type Written } from './written'

/** A small picture that is typed as a few signs. */
export interface Emoticon {
  title: string
  /** What is typed for it. */
  text: string
  /** The picture's address. */
  image: string
}

const getFileName = (address: unknown) => readText(address).split('/').at(-1)

/** Turns a post of the site back into what its author typed. Nothing in it is loaded or run for that. */
export function readPost(html: string, emoticons: Emoticon[]): Written {
  const content = document.createElement('template')
  // The site puts a break before each line end, and keeps both.
  content.innerHTML = withoutForms(html).replace(/<br\b[^>]*>\r?\n?|<\/(?:p|div|li)>\s*(?=\S)/gi, '\n')
  let written = toWritten()
  const add = (text: string, mention?: { type: string; id: string }) => {
    const end = written.text.length
    written = replace(written, end, end, text, mention && { ...mention, title: text })
  }

  function read(node: Node) {
    if (node instanceof Text) add(node.data)
    else if (node instanceof HTMLImageElement) add(findText(node))
    else {
      const [, type, id] = /^#\/app\/(\w+)\/(\d+)$/.exec((node as Element).getAttribute?.('ng-url') ?? '') ?? []
      if (type && id) add(cleanTitle(node.textContent!), { type, id })
      else node.childNodes.forEach(read)
    }
  }
  const findText = (picture: Element) => {
    const name = getFileName(picture.getAttribute('src') ?? '')
    return emoticons.findLast(({ image }) => getFileName(image) === name)?.text ?? ''
  }
  read(content.content)
  return written
}

/** A name as it may stand in a text: without signs that would end it there, and without the mark that older posts have. */
export const cleanTitle = (title: string): string => title.replace(/\uFEFF|\[\/?x\b[^\]]*\]/g, '')
