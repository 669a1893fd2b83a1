import createPurifier from 'dompurify'
import { toMediaAddress } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { toHashtagHref, toHref } from '@/global/navigation/address'
import { cleanFrame, simplifyMedia, replaceWithLink, replaceUnplayableVideo } from './frames'
import { limitMarkupComplexity } from './limit-markup'
import { readInteger, readText } from '@/global/request/values'
import { escapeHTML, limitAccents, unescapeHTML, replaceFormTags } from './markup'

/** The elements that a text may have, besides frames, videos and sounds. */
export const allowedTags = new Set(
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
 * The most columns that a table cell may span. With thousands of cells that each span 1000, a browser needs seconds to draw
 * the table.
 */
const MOST_COLUMNS = 20

/** Functions that change an element before it's cleaned, by tag name: `{ IMG: picture => … }`. */
type Rewrite = Record<string, (element: Element) => unknown>

/** Returns a function that removes everything harmful from markup. */
export function createCleaner(rewrite: Rewrite, moreAttributes = ''): (html: unknown) => string {
  const purifier = createPurifier(window)
  purifier.setConfig({
    ALLOWED_TAGS: [...allowedTags, 'iframe', 'video', 'audio', 'source', '#text'],
    ALLOWED_ATTR: `${attributes} ${moreAttributes}`.split(' '),
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
  purifier.addHook('beforeSanitizeElements', node => {
    // The purifier would take a comment beside a typed "<3" for an attack, and drop the whole paragraph.
    for (const child of [...node.childNodes]) if (child instanceof Comment) child.remove()
    rewrite[(node as Element).tagName]?.(node as Element)
  })
  purifier.addHook('uponSanitizeAttribute', (element, attribute) => {
    // Only `namePicture` sets this. What the text itself has might differ from what others read.
    if (attribute.attrName === 'aria-label') attribute.keepAttr = element.tagName === 'IMG'
    if (attribute.attrName === 'colspan')
      attribute.attrValue = String(Math.min(readInteger(attribute.attrValue), MOST_COLUMNS))
    // The only class that stays is that of emoticons.
    if (attribute.attrName !== 'class') return
    attribute.keepAttr = /\bemojioneemoji\b/.test(attribute.attrValue)
    attribute.attrValue = 'emojioneemoji'
  })
  return html => {
    const text = limitMarkupComplexity(readText(html))
    // A text without tags needs no purifier. It's only decoded, or else `limitAccents` would miss accents such as "&#769;".
    const clean = text.includes('<') ? purifier.sanitize(replaceFormTags(text)) : escapeHTML(unescapeHTML(text))
    return limitAccents(clean)
  }
}

/**
 * Returns the address of a link. A link to a screen has it in `ng-url`. A hashtag has none, but one of its attributes calls
 * `filterHashTag`.
 */
function readLinkAddress(link: Element): string | undefined {
  const screen = toHref(link.getAttribute('ng-url'))
  if (screen) return screen
  const allAttributes = Array.from(link.attributes, ({ value }) => value).join('\n')
  const [, tag] = allAttributes.match(/\bfilterHashTag\(['"\s]*#?([^'")]+)/) ?? []
  if (tag) return toHashtagHref(tag)
  return toHref(link.getAttribute('external-url') ?? link.getAttribute('href'))
}

/** What a text may embed: videos and sounds (`players`), also viewers of `documents`, or `none` of these. */
export type Frames = 'players' | 'documents' | 'none'

const remove = (element: Element) => element.remove()
export const withoutPlayers: Rewrite = { IFRAME: remove, VIDEO: remove, AUDIO: remove }

function createMarkupCleaner(frames: Frames) {
  const allowsViewers = frames === 'documents'
  const withPlayers: Rewrite = {
    IFRAME: frame => {
      if (!replaceUnplayableVideo(frame)) cleanFrame(frame, allowsViewers)
    },
    VIDEO: simplifyMedia,
    AUDIO: simplifyMedia,
  }
  const rewrite: Rewrite = {
    ...(frames === 'none' ? withoutPlayers : withPlayers),
    A: link => setAddress(link, 'href', readLinkAddress(link)),
    IMG: picture => {
      setAddress(picture, 'src', toMediaAddress(picture.getAttribute('src')))
      picture.setAttribute('loading', 'lazy')
      namePicture(picture)
    },
    EMBED: object => replaceWithLink(object, object.getAttribute('src')),
    // An `<object>` without an address stays, because it may hold an `<embed>` that has one.
    OBJECT: object => object.hasAttribute('data') && replaceWithLink(object, object.getAttribute('data')),
  }
  return createCleaner(rewrite, 'aria-label')
}

/**
 * Gives a picture without a name a general one, because screen readers would skip the picture or read its address. The
 * general name isn't an `alt`: browsers also show that to everybody in place of a picture that can't be loaded.
 */
function namePicture(picture: Element) {
  const name = picture.getAttribute('alt') || picture.getAttribute('title')
  if (name) return picture.setAttribute('alt', name)
  picture.removeAttribute('alt')
  const isEmoticon = picture.classList.contains('emojioneemoji')
  picture.setAttribute('aria-label', t(isEmoticon ? 'Emoticon' : 'Picture'))
}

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
  const clean = (cleaners[frames] ??= createMarkupCleaner(frames))
  return clean(html).replace(/(?:<br>\s*){3,}/g, '<br><br>')
}
