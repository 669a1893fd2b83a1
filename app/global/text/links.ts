import { openOutside, toOutsideAddress } from '@/global/device/browser'
import { toAddress } from '@/global/service/address'
import { open, router, toPath } from '@/global/service/router'
import { $session } from '@/global/service/session'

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

/** The same for a link in somebody's text, which must not sign the reader out. */
export function followText(address: string): void {
  const [screen] = address.startsWith('#') ? router.resolve(toPath(address)).matched : []
  if (!screen?.meta.endsSession || !$session.isOpen()) follow(address)
}
