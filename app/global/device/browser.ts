import { Browser } from '@capacitor/browser'
import { Capacitor } from '@capacitor/core'
import { readText } from '@/global/request/values'
import { $site } from '@/settings/site'

/** Parses an address from the server. A relative one, such as "/blog/3", is a page of the site. */
export function resolveAddress(address?: string | null): URL | undefined {
  try {
    return address?.trim() ? new URL(address, $site.siteUrl) : undefined
  } catch {
    return undefined
  }
}

/** Returns the full address of a picture, sound or video. Other sites' "http" becomes "https": phones block http. */
export function toMediaAddress(address?: string | null): string | undefined {
  const url = resolveAddress(address)
  const isOwnSite = url?.origin === $site.siteHost
  if (url?.protocol === 'http:' && !isOwnSite) url.protocol = 'https:'
  return url?.href
}

/**
 * Returns the full address of a web page, an e-mail address or a phone number. All other kinds must not be opened
 * outside the app.
 */
export function toSafeAddress(address?: string | null): string | undefined {
  const url = resolveAddress(address)
  return url && /^(https?|mailto|tel):$/.test(url.protocol) ? url.href : undefined
}

/** Opens an address in the system's browser, mail or phone app. This app stays as it is. */
export function openOutside(address: string): void {
  const url = toSafeAddress(address)
  if (!url) return
  // The plug-in opens only web pages. For others, such as an e-mail address, the system opens another app and leaves
  // this page as it is.
  if (!url.startsWith('http')) window.open(url, '_self')
  else if (Capacitor.isNativePlatform()) Browser.open({ url }).catch(error => console.warn(url, error))
  // Without `noopener`, the other page could replace the app with a page that asks for the password.
  else window.open(url, '_blank', 'noopener')
}

/**
 * Closes the web page that `openOutside` has opened over the app on an iPhone, because it would cover a new screen. Android
 * closes it by itself when a notification or a link leads to the app. The plug-in could open it again there.
 */
export function closeWebPage(): void {
  // If no page is open, the plug-in reports an error.
  if (Capacitor.getPlatform() === 'ios') Browser.close().catch(() => {})
}

/** Opens a new e-mail. The address is encoded, so that it can't add other recipients. */
export const openMailApp = (recipient: unknown): void =>
  openOutside('mailto:' + encodeURIComponent(readText(recipient).trim()).replace('%40', '@'))
