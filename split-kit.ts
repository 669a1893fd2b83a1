import * as icons from 'ionicons/icons'
import type { Plugin } from 'vite'

const ICON = 'icon:'

/**
 * The kit and its icons are one module each, and a module stands in one place: in the first page, with everything that
 * any later screen takes from it. So each icon becomes a module of its own, and the files named here, which use a heavy
 * part of the kit, get a copy that holds nothing else.
 */
export const splitKit = (heavy: RegExp): Plugin => ({
  name: 'split-kit',
  apply: 'build',
  enforce: 'pre',
  async resolveId(source, importer = '') {
    if (source.startsWith(ICON)) return source
    if (source === '@ionic/vue' && heavy.test(importer)) return (await this.resolve(source, importer))!.id + '?heavy'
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
  },
})
