import { readText } from '@/global/request/values'
import { storage } from '@/global/device/storage'
import { $http2, fetchFile } from '@/global/request/http2'
import { sessionBegins } from '@/global/session/session'
import { $site } from '@/settings/site'

/*
 * The site's stylesheet, for builds that take it. The one of the last start is there before the first screen, and a newer
 * one as soon as it has come.
 */

const style = document.createElement('style')

function show(css: string) {
  style.textContent = css
  // Behind everything: each screen brings styles of its own, and these come after them.
  document.documentElement.append(style)
}

export function startStyle(): Promise<void> {
  show(storage.get('css') ?? '')
  // Some sites tell only members.
  sessionBegins.add(renew)
  return renew()
}

async function renew() {
  try {
    const number = await $http2.post('core/css_build_number', undefined, { kind: 'poll' })
    if (readText(number) !== storage.get('cssBuildNumber')) await update(readText(number))
  } catch (error) {
    console.warn('The stylesheet', error)
  }
}

async function update(number: string) {
  // Whoever writes it decides what members see, and so what they tap.
  const css = await fetchFile(`${$site.cssUrl}${$site.theme}_${encodeURIComponent(number)}.css`)
  const isOther = /^\s*[{<]/.test(css)
  if (isOther) throw new Error(css.slice(0, 100))
  storage.set('css', css)
  storage.set('cssBuildNumber', number)
  show(css)
}
