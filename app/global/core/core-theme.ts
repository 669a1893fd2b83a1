import { $site } from '@/settings/site'
import { send } from '@/global/request/send'
import { storage } from '@/global/device/storage'

/** A stylesheet that the site builds; kept until there is a newer build. The app's own comes with the app. */
export const $coreTheme = {
  getLastCss: () => storage.get('css'),
  async loadCss(): Promise<void> {
    if ($site.useLocalCss) return
    const build = String(await send('core/css_build_number', undefined, { quiet: true, isLoad: true }))
    if (!/^\d+$/.test(build) || build === storage.get('cssBuildNumber')) return
    const reply = await fetch(`${$site.cssUrl}${$site.theme}_${build}.css`)
    if (!reply.ok) return
    storage.set('css', await reply.text())
    storage.set('cssBuildNumber', build)
  },
}
