import { openOutside, toOutsideAddress } from '@/global/device/browser'
import { toAddress } from '@/global/service/address'
import { open } from '@/global/service/router'

const HASHTAG = '#/app/newsfeed/hashtag/'

export const toHashtagHref = (tag: string): string => '#/' + toAddress('newsfeed', 'hashtag', tag)

export function readHashtag(href: string): string | undefined {
  if (!href.startsWith(HASHTAG)) return
  const tag = href.slice(HASHTAG.length)
  try {
    return decodeURIComponent(tag)
  } catch {
    return tag
  }
}

/** What a link may lead to: "#/app/…" for a screen, else an address for the system browser, else nothing. */
export function toHref(address?: string | null): string | undefined {
  const [, path] = address?.trim().match(/^(?:#\/?)?(app\/.+)/) ?? []
  if (path) return '#/' + path
  return address?.startsWith('#') ? undefined : toOutsideAddress(address)
}

/** Opens a screen in the app and everything else outside. */
export function follow(address?: string | null): void {
  const href = toHref(address)
  if (href?.startsWith('#')) open(href)
  else if (href) openOutside(href)
}
