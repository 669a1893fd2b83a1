import { $site } from '@/settings/site'
import { openSheet } from '@/global/dialog/overlay'
import { storage } from '@/global/device/storage'

export const $language = {
  /** Offers the site's languages. The choice holds from the next start on, so the app starts anew. */
  async doSelectLanguage(): Promise<void> {
    const { options } = $site.lang
    const choose = (lang: string) => {
      storage.set('lang', lang)
      location.replace(location.pathname)
    }
    await openSheet(
      options.length > 1 ? options.map(({ name, lang }) => ({ text: name, run: () => choose(lang) })) : [],
    )
  },
}
