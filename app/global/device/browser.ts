import { Browser } from '@capacitor/browser'
import { readText } from '@/global/base/item/values'
import { $site } from '@/settings/site'

/** An address from a text of the site, where "/blog/3" is one of its own pages. */
export function readAddress(address?: string | null): URL | undefined {
  try {
    return address?.trim() ? new URL(address, $site.siteUrl) : undefined
  } catch {
    return undefined
  }
}

/** The full address of a picture. Phones show none that comes over http, as those of other sites may. */
export function readPicture(address?: string | null): string | undefined {
  const url = readAddress(address)
  if (url?.protocol === 'http:' && url.origin !== $site.siteHost) url.protocol = 'https:'
  return url?.href
}

/** The full address when it is one for the system browser: a page, an e-mail address or a phone number. */
export function toOutsideAddress(address?: string | null): string | undefined {
  const url = readAddress(address)
  return url && /^(https?|mailto|tel):$/.test(url.protocol) ? url.href : undefined
}

/** Opens an outside address beside the app; the app's own page stays where it is. */
export function openOutside(address: string): void {
  const url = toOutsideAddress(address)
  if (!url) return
  if (url.startsWith('http')) Browser.open({ url }).catch(error => console.warn(url, error))
  // The plug-in shows nothing but pages. The system picks these up before the app's page would leave.
  else window.open(url, '_self')
}

/** Begins an e-mail to somebody. Signs in the address must not add other recipients. */
export const writeMail = (email: unknown): void =>
  openOutside('mailto:' + encodeURIComponent(readText(email).trim()).replace('%40', '@'))
