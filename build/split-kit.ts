import { basename } from 'node:path'
import * as icons from 'ionicons/icons'
import type { Plugin } from 'vite'

const ICON = 'icon:'
const OVERLAYS = 'overlays:'
const LATER = 'overlays-later:'
const overlays = ['action-sheet', 'alert', 'modal', 'toast'].map(name => `@ionic/core/components/ion-${name}.js`)

/**
 * The kit and its icons are one module each, and a module stands in one place: in the first page, with everything that
 * any later screen takes from it. So each icon becomes a module of its own, and each file that uses a heavy part of the
 * kit, all in one folder, gets a copy that holds nothing else.
 *
 * Whoever opens an overlay waits for its element anyway. They come together, with the first one or once there is time:
 * an alert about a lost connection could not be fetched.
 */
export const splitKit = (heavy: RegExp): Plugin => ({
  name: 'split-kit',
  apply: 'build',
  enforce: 'pre',
  async resolveId(source, importer = '') {
    if ([ICON, OVERLAYS].some(kind => source.startsWith(kind))) return source
    if (overlays.includes(source) && importer !== OVERLAYS) return LATER
    if (source === '@ionic/vue' && heavy.test(importer)) {
      return `${(await this.resolve(source, importer))!.id}?for=${basename(importer)}`
    }
  },
  load(id) {
    if (id.endsWith('/ionicons/icons/index.mjs')) {
      return Object.keys(icons)
        .map(name => `export { ${name} } from '${ICON}${name}'`)
        .join('\n')
    }
    if (id.startsWith(ICON)) {
      const name = id.slice(ICON.length) as keyof typeof icons
      return `export const ${name} = ${JSON.stringify(icons[name])}`
    }
    if (id === OVERLAYS) {
      return overlays.map((path, i) => `import { defineCustomElement as d${i} } from '${path}'; d${i}()`).join('\n')
    }
    if (id === LATER) {
      return `
        let loading
        export const defineCustomElement = () => void (loading ??= import('${OVERLAYS}'))
        setTimeout(() => (window.requestIdleCallback ?? setTimeout)(defineCustomElement), 1000)`
    }
  },
})
