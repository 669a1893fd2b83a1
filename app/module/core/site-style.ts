import { readText } from '@/global/request/values'
import { storage } from '@/global/device/storage'
import { $http2, fetchTextFile } from '@/global/request/http2'
import { sessionBegins } from '@/global/session/session'
import { $site } from '@/settings/site'

/*
 * Loads the site's own stylesheet, for builds that use it. The stored one is applied before the first screen, and a newer
 * one as soon as it's loaded.
 */

const style = document.createElement('style')

function applyStyle(css: string) {
  style.textContent = css
  // At the end of the document, the site's styles override those that each screen adds.
  document.documentElement.append(style)
}

/** Applies the stored stylesheet, and loads a newer one, now and whenever somebody signs in. */
export function keepSiteStyleUpdated(): Promise<void> {
  applyStyle(storage.get('css') ?? '')
  // Some sites return the number of the stylesheet only to members who are signed in.
  sessionBegins.add(updateStylesheet)
  return updateStylesheet()
}

async function updateStylesheet() {
  try {
    const number = await $http2.post('core/css_build_number', undefined, { kind: 'background' })
    if (readText(number) !== storage.get('cssBuildNumber')) await installStylesheet(readText(number))
  } catch (error) {
    console.warn('The stylesheet', error)
  }
}

async function installStylesheet(buildNumber: string) {
  // A stylesheet decides what members see and tap, so it must come from the site: `fetchTextFile` fails on a redirect.
  const css = await fetchTextFile(`${$site.cssUrl}${$site.theme}_${encodeURIComponent(buildNumber)}.css`)
  // Some sites answer with a page or with JSON if the file doesn't exist.
  const isErrorPage = /^\s*[{<]/.test(css)
  if (isErrorPage) throw new Error(css.slice(0, 100))
  // If the phone has no room for the stylesheet, the old number stays, so the next start loads the stylesheet again.
  if (storage.set('css', css)) storage.set('cssBuildNumber', buildNumber)
  applyStyle(css)
}
