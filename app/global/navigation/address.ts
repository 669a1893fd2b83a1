import { readAddress, toOutsideAddress } from '@/global/device/browser'
import { readText } from '@/global/base/item/values'

/**
 * A screen's address, "#/app/…", from its segments. Names and search texts come from members: a slash or a "%" in them
 * must not break the link.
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
 * What a link of the site may lead to: "#/app/…" for a screen, else an address for the system browser, else nothing. The
 * site also writes "#app/…" and "app/…", and members copy the app's full address from their browser.
 */
export function toHref(address: unknown): string | undefined {
  const text = readText(address).trim()
  const [, path] = /^(?:#\/?)?(app\/.+)/.exec(text) ?? []
  if (path) return '#/' + path
  if (text.startsWith('#')) return
  const url = readAddress(text)
  // Typed as "http://", it would come back to the app all the same.
  const isScreen = url?.host === location.host && url.hash.includes('/')
  return isScreen ? toHref(url.hash) : toOutsideAddress(text)
}
