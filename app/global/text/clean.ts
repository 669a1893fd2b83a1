import createPurifier from 'dompurify'
import { readPicture } from '@/global/device/browser'
import { toHashtagHref, toHref } from '@/global/navigation/address'
import { offerVideo, prepareFrame, prepareMedia, toLink } from './frames'
import { limitMarkup } from './limit-markup'
import { readText } from '@/global/base/item/values'
import { escapeHTML, thinAccents, unescapeHTML } from './markup'

/** What a text is made of, besides what plays in it. */
export const tags = new Set(
  (
    'a abbr b big blockquote br caption center cite code dd del div dl dt em figcaption figure h1 h2 h3 h4 h5 h6 hr i ' +
    'img ins li mark ol p pre q s small span strike strong sub sup table tbody td tfoot th thead tr tt u ul'
  ).split(' '),
)

// Styles, ids and sizes stay out: they could cover the app, take its looks or burst a phone's screen.
const attributes =
  'allowfullscreen alt class colspan controls data-video data-viewer dir href lang loading playsinline poster preload ' +
  'rowspan sandbox src start title'

/**
 * Makes a function that leaves nothing harmful in markup from outside. `rewrite` makes elements over, by their tag,
 * before their attributes pass the list above and those in `more`.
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
  // The only class with a meaning of its own: a small picture in the line.
  purifier.addHook('uponSanitizeAttribute', (_, attribute) => {
    if (attribute.attrName !== 'class') return
    attribute.keepAttr = /\bemojioneemoji\b/.test(attribute.attrValue)
    attribute.attrValue = 'emojioneemoji'
  })
  return html => {
    const text = limitMarkup(readText(html))
    return thinAccents(text.includes('<') ? purifier.sanitize(text) : escapeHTML(unescapeHTML(text)))
  }
}

/** The site writes in-app links as `ng-url`, and hashtags as a call that names the tag. */
function readLink(link: Element): string | undefined {
  const values = Array.from(link.attributes, ({ value }) => value).join('\n')
  const [, tag] = values.match(/\bfilterHashTag\(['"\s]*#?([^'")]+)/) ?? []
  return (
    toHref(link.getAttribute('ng-url')) ??
    (tag ? toHashtagHref(tag) : toHref(link.getAttribute('external-url') ?? link.getAttribute('href')))
  )
}

/** What a text may frame: players; where documents are shown, viewers of files as well; or nothing. */
export type Frames = 'players' | 'documents' | 'none'

const remove = (element: Element) => element.remove()

const createReader = (frames: Frames) =>
  createCleaner({
    A: link => setAddress(link, 'href', readLink(link)),
    IMG: picture => {
      setAddress(picture, 'src', readPicture(picture.getAttribute('src')))
      picture.setAttribute('loading', 'lazy')
      // Without one, its address would be read out.
      picture.setAttribute('alt', picture.getAttribute('alt') ?? '')
    },
    IFRAME: frame => {
      if (frames === 'none') frame.remove()
      else if (!offerVideo(frame)) prepareFrame(frame, frames === 'documents')
    },
    VIDEO: frames === 'none' ? remove : prepareMedia,
    AUDIO: frames === 'none' ? remove : prepareMedia,
    EMBED: object => toLink(object, object.getAttribute('src')),
    OBJECT: object => object.hasAttribute('data') && toLink(object, object.getAttribute('data')),
  })

function setAddress(element: Element, name: 'href' | 'src', address?: string) {
  if (address) element.setAttribute(name, address)
  else element.removeAttribute(name)
}

const readers: Partial<Record<Frames, (html: unknown) => string>> = {}

/**
 * Markup that is safe to draw, with every address complete. Only the rich text component needs it. Of many empty lines
 * one stays, or a comment of two words could fill the screen.
 */
export function cleanMarkup(html: unknown, frames: Frames = 'players'): string {
  const clean = (readers[frames] ??= createReader(frames))
  return clean(html).replace(/(?:<br>\s*){3,}/g, '<br><br>')
}
