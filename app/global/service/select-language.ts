import { Site } from '@/settings/site'
import { openSheet } from './overlay'
import { storage } from './storage'

export const $language = {
  /** Offers the site's languages. The choice holds from the next start on, so the app starts anew. */
  async doSelectLanguage(): Promise<void> {
    const { options } = Site.lang
    const choose = (lang: string) => {
      storage.set('lang', lang)
      location.replace(location.pathname)
    }
    await openSheet(
      options.length > 1 ? options.map(({ name, lang }) => ({ text: name, run: () => choose(lang) })) : [],
    )
  },
}
