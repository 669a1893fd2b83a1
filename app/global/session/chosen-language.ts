import { $site } from '@/settings/site'
import { setLanguage } from '@/global/language/language'
import { headers } from '@/global/request/http2'
import { storage } from '@/global/device/storage'

/** Starts the app in the language that the member has chosen. Every request also sends it, in the header `kl4lang`. */
export async function applyStoredLanguage(): Promise<void> {
  headers.kl4lang = storage.get('lang') || $site.lang.def
  if (headers.kl4lang === $site.lang.def) return setLanguage('en', 'en')
  const { startInLanguage } = await import('./other-language')
  await startInLanguage(headers.kl4lang)
}
