import createPurifier, { type Config } from 'dompurify'
import { readAddress } from '@/global/device/browser'
import { toHashtagHref, toHref } from '@/global/navigation/address'

// Classes, styles, ids and sizes stay out: they could cover the app, take its looks or burst a phone's screen.
const config: Config = {
  ALLOWED_TAGS: (
    'a abbr b big blockquote br caption center cite code dd del div dl dt em figcaption figure h1 h2 h3 h4 h5 h6 hr i ' +
    'iframe img ins li mark ol p pre q s small span strike strong sub sup table tbody td tfoot th thead tr tt u ul #text'
  ).split(' '),
  ALLOWED_ATTR: 'allowfullscreen alt colspan data-emoji dir href lang loading rowspan sandbox src start title'.split(
    ' ',
  ),
  ALLOW_DATA_ATTR: false,
  ALLOW_ARIA_ATTR: false,
}

// A player needs scripts and its own origin. What it may not do is to lead the app's page away.
const SANDBOX = 'allow-scripts allow-same-origin allow-presentation allow-popups allow-popups-to-escape-sandbox'

/** Elements with an address are made over; the rest of their attributes pass the list above. */
const rewrite: Record<string, (element: Element) => Record<string, string | undefined>> = {
  A: link => ({ href: readLink(link) }),
  IMG: picture => ({
    src: readAddress(picture.getAttribute('src'))?.href,
    loading: 'lazy',
    'data-emoji': picture.classList.contains('emojioneemoji') ? '' : undefined,
  }),
  IFRAME: frame => ({
    src: toFrameAddress(frame.getAttribute('src')),
    sandbox: SANDBOX,
    allowfullscreen: '',
    loading: 'lazy',
  }),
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

function toFrameAddress(src: string | null): string | undefined {
  const url = readAddress(src)
  if (url?.protocol === 'http:') url.protocol = 'https:'
  // A frame of the app's own origin could reach out of its sandbox.
  return url?.protocol === 'https:' && url.host !== location.host ? url.href : undefined
}

const purifier = createPurifier(window)
purifier.setConfig(config)

purifier.addHook('beforeSanitizeElements', node => {
  const element = node as Element
  const attributes = rewrite[element.tagName]?.(element)
  if (!attributes) return
  for (const [name, value] of Object.entries(attributes)) {
    if (value === undefined) element.removeAttribute(name)
    else element.setAttribute(name, value)
  }
  if (element.tagName !== 'IFRAME') return
  if (!attributes.src) return element.remove()
  // The text for browsers without frames looks like smuggled markup to the purifier.
  element.replaceChildren()
})

/**
 * Markup that is safe to draw, with every address complete. Only the rich text component needs it. Of many empty lines one
 * stays, or a comment of two words could fill the screen.
 */
export function cleanMarkup(html: string): string {
  return /[<&]/.test(html) ? purifier.sanitize(html.replace(/(?:<br\s*\/?>\s*){3,}/gi, '<br><br>')) : html
}
