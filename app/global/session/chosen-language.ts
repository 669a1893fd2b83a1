import { $site } from '@/settings/site'
import { speak } from '@/global/language/language'
import { headers } from '@/global/request/http2'
import { storage } from '@/global/device/storage'

/** Begins in the language that the member has chosen, which is also sent with every request. */
export async function startLanguage(): Promise<void> {
  headers.kl4lang = storage.get('lang') || $site.lang.def
  if (headers.kl4lang === $site.lang.def) return speak('en', 'en')
  const { startOther } = await import('./other-language')
  await startOther(headers.kl4lang)
}
