import { readAddress, toOutsideAddress } from '@/global/device/browser'
import { readText } from '@/global/request/values'

/**
 * Makes a screen's address, "#/app/…", of its segments. They are encoded: members' names and search texts may hold a
 * slash or a "%".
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
 * Where a link from the site leads: "#/app/…" if it's a screen, or the full address of a page outside the app. All
 * other links lead nowhere. The site also writes "#app/…" and "app/…", and members copy the app's full address from
 * their browser.
 */
export function toHref(address: unknown): string | undefined {
  const text = readText(address).trim()
  const [, path] = /^(?:#\/?)?(app\/.+)/.exec(text) ?? []
  if (path) return '#/' + path
  if (text.startsWith('#')) return
  const url = readAddress(text)
  // By its host and not by its origin: an address that begins with "http://" leads to this app as well.
  const isScreen = url?.host === location.host && url.hash.includes('/')
  return isScreen ? toHref(url.hash) : toOutsideAddress(text)
}
