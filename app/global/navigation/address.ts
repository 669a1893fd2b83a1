import { resolveAddress, toSafeAddress } from '@/global/device/browser'
import { readText } from '@/global/request/values'
import { $site } from '@/settings/site'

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

const removeWww = (host: string) => host.replace(/^www\./, '')

/**
 * Whether this is a screen's full address, which members copy from their browser. On phones, its host is that of the site,
 * and not the app's own. Old e-mails may have a "www." in front.
 */
function isScreenAddress({ host, hash }: URL): boolean {
  const ownHosts = [location.host, new URL($site.siteHost).host]
  return ownHosts.map(removeWww).includes(removeWww(host)) && hash.includes('app/')
}

/**
 * Returns where a link leads: "#/app/…" for a screen, the full address for a page outside the app, and undefined for
 * anything else. Also accepts "#app/…" and "app/…", which the server sends, "aimwell://app/…", which opens the app from
 * e-mails and web pages, and the full address of a screen in a browser.
 */
export function toHref(address: unknown): string | undefined {
  const text = readText(address).trim()
  const path = /^(?:aimwell:\/*)?(?:#\/?)?app(\/.+)/i.exec(text)?.[1]
  if (path) return '#/app' + path
  if (text.startsWith('#')) return
  const url = resolveAddress(text)
  return url && isScreenAddress(url) ? toHref(url.hash) : toSafeAddress(text)
}
