import { Capacitor } from '@capacitor/core'
import { resolveAddress, toMediaAddress } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { $site } from '@/settings/site'
import { cutText } from './markup'

// A player needs scripts and its own origin. Without further rights it can't replace the app's page or open another
// one.
const SANDBOX = 'allow-scripts allow-same-origin allow-presentation'

/**
 * Keeps a frame if it shows a known player, or with `allowsViewers` a known viewer of documents. All other frames become
 * links, because their page could pretend to be the app and ask for a password.
 */
export function cleanFrame(frame: Element, allowsViewers: boolean): void {
  const url = readWebUrl(frame.getAttribute('src'))
  if (!url) return frame.remove()
  const isViewer = allowsViewers && matchesOneOf($site.fileViewers, url)
  if (!isViewer && !matchesOneOf($site.players, url)) return replaceWithLink(frame, url.href)
  url.protocol = 'https:'
  frame.setAttribute('src', url.href)
  frame.setAttribute('sandbox', SANDBOX)
  frame.setAttribute('allowfullscreen', '')
  frame.setAttribute('loading', 'lazy')
  // `RichText` gives a document more height than a video.
  frame.toggleAttribute('data-viewer', isViewer)
  // A screen reader reads the title in place of the frame.
  if (!frame.getAttribute('title')) frame.setAttribute('title', isViewer ? t('Document') : t('Video'))
  // A frame may hold a text for browsers that have no frames. The purifier would take that for an attack, and drop the
  // frame.
  frame.replaceChildren()
}

function readWebUrl(address?: string | null): URL | undefined {
  const url = resolveAddress(address)
  return url && /^https?:$/.test(url.protocol) ? url : undefined
}

const matchesOneOf = (pages: string[], { host, pathname }: URL) =>
  pages.some(page => (host.replace(/^www\./, '') + pathname).startsWith(page))

export function createLink({ ownerDocument }: Element, address: string): Element {
  const link = ownerDocument.createElement('a')
  link.href = address
  link.textContent = cutText(address.replace(/^https?:\/\/(?:www\.)?/, ''), 50)
  return link
}

/** Replaces an element that a text may not have by a link to its address, or removes it if that's no web page. */
export function replaceWithLink(element: Element, address?: string | null): void {
  const url = readWebUrl(address)
  if (url) element.replaceWith(createLink(element, url.href))
  else element.remove()
}

const readMediaUrl = (element: Element, attribute: 'src' | 'poster') =>
  readWebUrl(toMediaAddress(element.getAttribute(attribute)))?.href

/** Removes everything from a video or a sound but its files and its preview picture. So it plays only after a tap. */
export function simplifyMedia(media: Element): void {
  const poster = readMediaUrl(media, 'poster')
  const files: Element[] = []
  for (const source of [media, ...media.querySelectorAll('source')]) {
    const address = readMediaUrl(source, 'src')
    if (!address) continue
    const file = media.ownerDocument.createElement('source')
    file.setAttribute('src', address)
    files.push(file)
  }
  if (!files.length) return media.remove()
  for (const { name } of [...media.attributes]) media.removeAttribute(name)
  media.setAttribute('controls', '')
  media.setAttribute('playsinline', '')
  media.setAttribute('preload', 'metadata')
  if (poster) media.setAttribute('poster', poster)
  media.replaceChildren(...files)
}

/** Returns a name for a frame, such as "Map", for places where the frame itself can't be shown. */
export function describeFrame(address?: string | null): string {
  const url = readWebUrl(address)
  if (!url) return t('Other content')
  if (matchesOneOf($site.players, url)) return t('Video')
  if (matchesOneOf($site.fileViewers, url)) return t('Document')
  if (/(?:\b|street)maps?\b/i.test(url.host + url.pathname)) return t('Map')
  return url.origin === $site.siteHost ? t('Other content') : url.host
}

/**
 * YouTube plays videos only in pages that send a referrer, which the app's page on an iPhone doesn't. There, this replaces
 * the frame by a picture that leads to the video's own page. Returns whether it has done so.
 */
export function replaceUnplayableVideo(frame: Element): boolean {
  const url = resolveAddress(frame.getAttribute('src'))
  if (!url || Capacitor.getPlatform() !== 'ios') return false
  const [, video] = /^(?:www\.)?youtube(?:-nocookie)?\.com\/embed\/([\w-]+)/.exec(url.host + url.pathname) ?? []
  if (!video) return false
  // A player with this name plays a list, whose id is in the query.
  const page = video === 'videoseries' ? 'playlist' + url.search : 'watch?v=' + video
  const link = createLink(frame, 'https://www.youtube.com/' + page)
  // Created in the frame's own document, which isn't the page. So the picture loads only once the text is shown.
  const picture = frame.ownerDocument.createElement('img')
  picture.src = `https://i.ytimg.com/vi/${video}/hqdefault.jpg`
  picture.alt = t('Play video')
  link.setAttribute('data-video', '')
  link.replaceChildren(picture)
  frame.replaceWith(link)
  return true
}
