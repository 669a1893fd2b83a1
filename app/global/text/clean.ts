import createPurifier from 'dompurify'
import { toMediaAddress } from '@/global/device/browser'
import { toHashtagHref, toHref } from '@/global/navigation/address'
import { cleanFrame, cleanMedia, replaceByLink, replaceByVideoLink } from './frames'
import { limitMarkupComplexity } from './limit-markup'
import { readText } from '@/global/request/values'
import { escapeHTML, limitAccents, unescapeHTML, replaceForms } from './markup'

/** The elements that a text may have, besides frames, videos and sounds. */
export const tags = new Set(
  (
    'a abbr b big blockquote br caption center cite code dd del div dl dt em figcaption figure h1 h2 h3 h4 h5 h6 hr i ' +
    'img ins li mark ol p pre q s small span strike strong sub sup table tbody td tfoot th thead tr tt u ul'
  ).split(' '),
)

// No styles, ids or sizes: with them a text could cover the app, imitate it, or be wider than the screen.
const attributes =
  'allowfullscreen alt class colspan controls data-video data-viewer dir href lang loading playsinline poster preload ' +
  'rowspan sandbox src start title'

/**
 * Returns a function that removes everything harmful from markup. Of the attributes, only those in `attributes` and
 * `more` stay. `rewrite` has functions by tag name, which can change an element before it's cleaned.
 */
export function createCleaner(
  rewrite: Record<string, (element: Element) => unknown>,
  more = '',
): (html: unknown) => string {
  const purifier = createPurifier(window)
  purifier.setConfig({
    ALLOWED_TAGS: [...tags, 'iframe', 'video', 'audio', 'source', '#text'],
    ALLOWED_ATTR: `${attributes} ${more}`.split(' '),
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
  purifier.addHook('beforeSanitizeElements', node => rewrite[(node as Element).tagName]?.(node as Element))
  // The only class that stays is that of emoticons.
  purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
    if (attribute.attrName !== 'class') return
    attribute.keepAttr = /\bemojioneemoji\b/.test(attribute.attrValue)
    attribute.attrValue = 'emojioneemoji'
  })
  return html => {
    const text = limitMarkupComplexity(readText(html))
    return limitAccents(text.includes('<') ? purifier.sanitize(replaceForms(text)) : escapeHTML(unescapeHTML(text)))
  }
}

/** Returns the address of a link. In links to screens the site sets `ng-url`, and in hashtags a call of `filterHashTag`. */
function readLinkAddress(link: Element): string | undefined {
  const screen = toHref(link.getAttribute('ng-url'))
  if (screen) return screen
  const values = Array.from(link.attributes, ({ value }) => value).join('\n')
  const [, tag] = values.match(/\bfilterHashTag\(['"\s]*#?([^'")]+)/) ?? []
  if (tag) return toHashtagHref(tag)
  return toHref(link.getAttribute('external-url') ?? link.getAttribute('href'))
}

/** Which iframes a text may have: only video players, or also viewers of documents, or none. */
export type Frames = 'players' | 'documents' | 'none'

const remove = (element: Element) => element.remove()

const createTextCleaner = (frames: Frames) =>
  createCleaner({
    A: link => setAddress(link, 'href', readLinkAddress(link)),
    IMG: picture => {
      setAddress(picture, 'src', toMediaAddress(picture.getAttribute('src')))
      picture.setAttribute('loading', 'lazy')
      // Without this attribute, a screen reader would read the address.
      picture.setAttribute('alt', picture.getAttribute('alt') ?? '')
    },
    IFRAME: frame => {
      if (frames === 'none') return frame.remove()
      const allowsViewers = frames === 'documents'
      if (!replaceByVideoLink(frame)) cleanFrame(frame, allowsViewers)
    },
    VIDEO: frames === 'none' ? remove : cleanMedia,
    AUDIO: frames === 'none' ? remove : cleanMedia,
    EMBED: object => replaceByLink(object, object.getAttribute('src')),
    OBJECT: object => object.hasAttribute('data') && replaceByLink(object, object.getAttribute('data')),
  })

function setAddress(element: Element, name: 'href' | 'src', address?: string) {
  if (address) element.setAttribute(name, address)
  else element.removeAttribute(name)
}

const cleaners: Partial<Record<Frames, (html: unknown) => string>> = {}

/**
 * Makes markup from the site safe to draw, and completes the addresses in it. Components use `RichText`, which calls this.
 * Several empty lines become one, because otherwise a comment of two words could fill the screen.
 */
export function cleanMarkup(html: unknown, frames: Frames = 'players'): string {
  const clean = (cleaners[frames] ??= createTextCleaner(frames))
  return clean(html).replace(/(?:<br>\s*){3,}/g, '<br><br>')
}
