import { resolveAddress, toSafeAddress } from '@/global/device/browser'
import { readText } from '@/global/request/values'

/**
 * Builds a screen's address, "#/app/…", from its segments. They are encoded, because members' names and search texts
 * may contain a slash or a "%".
 */
export function toAddress(...segments: unknown[]): string {
  return ['#/app', ...segments.map(segment => encodeURIComponent(readText(segment)))].join('/')
}

const HASHTAG = '#/app/newsfeed/hashtag/'

export const toHashtagHref = (tag: string): string => toAddress('newsfeed', 'hashtag', tag)

export function readHashtag(href: string): string | undefined {
  if (!href.startsWith(HASHTAG)) return
  const tag = href.slice(HASHTAG.length)
  try {
    return decodeURIComponent(tag)
  } catch {
    return tag
  }
}

/**
 * Returns where a link leads: "#/app/…" for a screen, the full address for a page outside the app, and undefined for
 * anything else. Also accepts "#app/…" and "app/…", which the server sends, and the app's full address, which members
 * copy from their browser.
 */
export function toHref(address: unknown): string | undefined {
  const text = readText(address).trim()
  const path = /^(?:#\/?)?(app\/.+)/.exec(text)?.[1]
  if (path) return '#/' + path
  if (text.startsWith('#')) return
  const url = resolveAddress(text)
  // This compares the host and not the origin, because an address that begins with "http://" leads to this app as well.
  const isScreen = url?.host === location.host && url.hash.includes('/')
  return isScreen ? toHref(url.hash) : toSafeAddress(text)
}
