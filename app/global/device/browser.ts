import { Browser } from '@capacitor/browser'
import { Capacitor } from '@capacitor/core'
import { readText } from '@/global/request/values'
import { $site } from '@/settings/site'

/** Completes an address that comes from the site: "/blog/3" is one of its own pages. */
export function readAddress(address?: string | null): URL | undefined {
  try {
    return address?.trim() ? new URL(address, $site.siteUrl) : undefined
  } catch {
    return undefined
  }
}

/** The full address of a picture, a sound or a film. Those of other sites load over https, because phones show no others. */
export function readSource(address?: string | null): string | undefined {
  const url = readAddress(address)
  if (url?.protocol === 'http:' && url.origin !== $site.siteHost) url.protocol = 'https:'
  return url?.href
}

/** The full address of a page, an e-mail address or a phone number. Nothing else may leave the app. */
export function toOutsideAddress(address?: string | null): string | undefined {
  const url = readAddress(address)
  return url && /^(https?|mailto|tel):$/.test(url.protocol) ? url.href : undefined
}

/** Opens an address in the system's browser, mail or phone app. This app stays as it is. */
export function openOutside(address: string): void {
  const url = toOutsideAddress(address)
  if (!url) return
  // The plug-in opens only pages. The system takes other addresses over before the app's own page would change.
  if (!url.startsWith('http')) window.open(url, '_self')
  else if (Capacitor.isNativePlatform()) Browser.open({ url }).catch(error => console.warn(url, error))
  // In a browser, the other page could put one that asks for the password in the place of the app.
  else window.open(url, '_blank', 'noopener')
}

/** Begins an e-mail. The address is encoded, so that no sign in it can add other recipients. */
export const writeMail = (email: unknown): void =>
  openOutside('mailto:' + encodeURIComponent(readText(email).trim()).replace('%40', '@'))
