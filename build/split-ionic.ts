import { basename } from 'node:path'
import * as icons from 'ionicons/icons'
import type { Plugin } from 'vite'

// The names of the modules that this plug-in generates. That of an icon follows its prefix.
const ICON = 'icon:'
const OVERLAYS = 'overlays:'
const LATER = 'overlays-later:'
const overlays = ['action-sheet', 'alert', 'modal', 'toast'].map(name => `@ionic/core/components/ion-${name}.js`)

/**
 * Lets each screen load only the parts of Ionic and the icons that it uses. Ionic is a single module, and so is the icon
 * library. The build puts a module into one file, so the first page would load everything that any screen uses of them.
 * This plug-in therefore makes a module of each icon. Files that use a large part of Ionic are in one folder (`heavyFiles`),
 * and each gets its own copy of Ionic, from which the build removes what that file doesn't use.
 *
 * The elements of Ionic's overlays, such as alerts, all load once the browser is idle, or earlier if one of them opens.
 * They can't wait until they are needed, because an alert about a lost connection could no longer be loaded.
 */
export const splitIonic = (heavyFiles: RegExp): Plugin => ({
  name: 'split-ionic',
  apply: 'build',
  enforce: 'pre',
  async resolveId(source, importer = '') {
    if ([ICON, OVERLAYS].some(kind => source.startsWith(kind))) return source
    if (overlays.includes(source) && importer !== OVERLAYS) return LATER
    if (source === '@ionic/vue' && heavyFiles.test(importer)) {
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
