import { Capacitor } from '@capacitor/core'
import { readAddress } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { $site } from '@/settings/site'
import { cutText } from './markup'

// A player needs scripts and its own origin. It may neither lead the app's page away nor open another one.
const SANDBOX = 'allow-scripts allow-same-origin allow-presentation'

/**
 * Keeps a frame from outside if it shows a known player, or where documents are shown a known viewer of files. Any other
 * page might ask for a password: it becomes a link.
 */
export function prepareFrame(frame: Element, hasViewers = false): void {
  const url = readAddress(frame.getAttribute('src'))
  if (!url || !/^https?:$/.test(url.protocol)) return frame.remove()
  const isViewer = hasViewers && isOneOf($site.fileViewers, url)
  if (!isViewer && !isOneOf($site.players, url)) return frame.replaceWith(createLink(frame, url.href))
  url.protocol = 'https:'
  frame.setAttribute('src', url.href)
  frame.setAttribute('sandbox', SANDBOX)
  frame.setAttribute('allowfullscreen', '')
  frame.setAttribute('loading', 'lazy')
  frame.toggleAttribute('data-viewer', isViewer)
  // Read out, as the frame itself can't be.
  if (!frame.getAttribute('title')) frame.setAttribute('title', isViewer ? t('Document') : t('Video'))
  // The text for browsers without frames looks like smuggled markup to the purifier.
  frame.replaceChildren()
}

const isOneOf = (pages: string[], { host, pathname }: URL) =>
  pages.some(page => (host.replace(/^www\./, '') + pathname).startsWith(page))

// Elements of the frame's own document: nothing loads in it yet.
function createLink({ ownerDocument }: Element, address: string): Element {
  const link = ownerDocument.createElement('a')
  link.href = address
  link.textContent = cutText(address.replace(/^https?:\/\/(?:www\.)?/, ''), 50)
  return link
}

/**
 * A page of an iPhone's app names no referrer, and without one YouTube plays nothing in a frame. There a button leads to the
 * video's own page. Answers whether it took the frame's place.
 */
export function offerVideo(frame: Element): boolean {
  const { host, pathname, search } = readAddress(frame.getAttribute('src')) ?? {}
  const [, video] = /^(?:www\.)?youtube(?:-nocookie)?\.com\/embed\/([\w-]+)/.exec(`${host}${pathname}`) ?? []
  if (!video || Capacitor.getPlatform() !== 'ios') return false
  const page = video === 'videoseries' ? 'playlist' + search : 'watch?v=' + video
  const link = createLink(frame, 'https://www.youtube.com/' + page)
  const picture = frame.ownerDocument.createElement('img')
  picture.src = `https://i.ytimg.com/vi/${video}/hqdefault.jpg`
  picture.alt = t('Play video')
  link.setAttribute('data-video', '')
  link.replaceChildren(picture)
  frame.replaceWith(link)
  return true
}
