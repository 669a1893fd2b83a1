import { Capacitor } from '@capacitor/core'
import { readAddress, readPicture } from '@/global/device/browser'
import { t } from '@/global/language/language'
import { $site } from '@/settings/site'
import { cutText } from './markup'

// A player needs scripts and its own origin. It may neither lead the app's page away nor open another one.
const SANDBOX = 'allow-scripts allow-same-origin allow-presentation'

/**
 * Keeps a frame from outside if it shows a known player, or where documents are shown a known viewer of files. Any
 * other page might ask for a password: it becomes a link.
 */
export function prepareFrame(frame: Element, hasViewers = false): void {
  const url = readPage(frame.getAttribute('src'))
  if (!url) return frame.remove()
  const isViewer = hasViewers && isOneOf($site.fileViewers, url)
  if (!isViewer && !isOneOf($site.players, url)) return toLink(frame, url.href)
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

function readPage(address?: string | null): URL | undefined {
  const url = readAddress(address)
  return url && /^https?:$/.test(url.protocol) ? url : undefined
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

/** What can't be shown in a text opens beside the app. */
export function toLink(element: Element, address?: string | null): void {
  const url = readPage(address)
  if (url) element.replaceWith(createLink(element, url.href))
  else element.remove()
}

/** Keeps no more of a video or a sound than its files and its first picture. It plays when somebody says so. */
export function prepareMedia(media: Element): void {
  const files = [media, ...media.querySelectorAll('source')].flatMap(
    file => readPage(readPicture(file.getAttribute('src')))?.href ?? [],
  )
  const poster = readPage(readPicture(media.getAttribute('poster')))?.href
  if (!files.length) return media.remove()
  for (const { name } of [...media.attributes]) media.removeAttribute(name)
  const settings = { controls: '', playsinline: '', preload: 'metadata', ...(poster && { poster }) }
  for (const [name, value] of Object.entries(settings)) media.setAttribute(name, value)
  media.replaceChildren(
    ...files.map(address => {
      const file = media.ownerDocument.createElement('source')
      file.setAttribute('src', address)
      return file
    }),
  )
}

/** What stands for a frame where it doesn't show. */
export function nameFrame(address?: string | null): string {
  const url = readPage(address)
  if (!url) return t('Other content')
  if (isOneOf($site.players, url)) return t('Video')
  if (isOneOf($site.fileViewers, url)) return t('Document')
  if (/(?:\b|street)maps?\b/i.test(url.host + url.pathname)) return t('Map')
  return url.origin === $site.siteHost ? t('Other content') : url.host
}

/**
 * A page of an iPhone's app names no referrer, and without one YouTube plays nothing in a frame. There a button leads
 * to the video's own page. Answers whether it took the frame's place.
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
