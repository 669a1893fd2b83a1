import { Capacitor } from '@capacitor/core'
import { tryParseJson } from './reply'

/** The text that iOS returns in place of a response that is empty or not JSON. */
const APPLE_FAULT = /^The data couldn.t be read because it /

/**
 * Restores the text of a response as the server sent it. On phones a POST goes through Capacitor, which parses JSON and
 * turns the result into text again. Objects survive that. But Android escapes the quotes and line breaks of a string twice,
 * and iOS replaces an empty or invalid response by an error message.
 */
export function restoreResponseText(text: string, headers: Headers): string {
  const platform = Capacitor.getPlatform()
  const isRewritten = platform !== 'web' && headers.get('Content-Type')?.startsWith('application/json')
  if (!isRewritten || !text.startsWith('"')) return text
  const value = tryParseJson(text)
  if (typeof value !== 'string') return text
  if (platform === 'ios') return APPLE_FAULT.test(value) ? '' : text
  if (headers.get('Content-Length') === '0') return ''
  // On Android, a string still has the server's own escapes, so it only needs its quotes again. A text that isn't JSON
  // never had quotes: the server's warnings may precede the JSON, for example.
  const quoted = `"${value}"`
  return tryParseJson(quoted) === undefined ? value : quoted
}
