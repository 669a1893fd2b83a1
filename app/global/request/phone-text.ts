import { Capacitor } from '@capacitor/core'
import { parse } from './reply'

/** What iOS says in the place of an answer that is no JSON, or empty. */
const APPLE_FAULT = /^The data couldn.t be read because it /

/**
 * Phones send a POST through a layer of their own. It reads an answer that is marked as JSON, and hands over what it has
 * read, written anew. Records come through that as they were, but not bare texts: Android leaves the escapes in them,
 * and both make a text of what is no JSON. This answers what the site has sent.
 */
export function restoreText(text: string, headers: Headers): string {
  const platform = Capacitor.getPlatform()
  const isRewritten = platform !== 'web' && headers.get('Content-Type')?.startsWith('application/json')
  const value = isRewritten && text.startsWith('"') ? parse(text) : undefined
  if (typeof value !== 'string') return text
  if (platform === 'ios') return APPLE_FAULT.test(value) ? '' : text
  return headers.get('Content-Length') === '0' ? '' : `"${value}"`
}
