import { toOutsideAddress } from '@/global/device/browser'

/**
 * A screen's address, "#/app/…", from its segments. Names and search texts come from members: a slash or a "%" in them
 * must not break the link.
 */
export function toAddress(...segments: unknown[]): string {
  return ['#/app', ...segments.map(segment => encodeURIComponent(String(segment ?? '')))].join('/')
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
 * site also writes "#app/…" and "app/…".
 */
export function toHref(address?: string | null): string | undefined {
  const [, path] = address?.trim().match(/^(?:#\/?)?(app\/.+)/) ?? []
  if (path) return '#/' + path
  return address?.startsWith('#') ? undefined : toOutsideAddress(address)
}
