import * as icons from 'ionicons/icons'
import type { Plugin } from 'vite'

const kit = '@ionic/vue'
const imports = /import\s*\{([^}]+)\}\s*from\s*["'](@ionic\/vue|ionicons\/icons)["'];?/g

/**
 * The kit and its icons are one module each, and a module stands in one place: in the first page, with everything that
 * any later screen takes from it. So each icon, and each heavy component of the kit, becomes a module of its own.
 */
export function splitImports(apart: string[]): Plugin {
  return {
    name: 'split-imports',
    apply: 'build',
    enforce: 'post',
    transform(code, id) {
      if (id.includes('/node_modules/')) return
      return code.replace(imports, (_all, names: string, source: string) =>
        names
          .split(',')
          .map(name => name.trim())
          .filter(Boolean)
          .map(name => {
            const [exported] = name.split(' as ')
            const own = source !== kit || apart.includes(exported!)
            return `import { ${name} } from '${source}${own ? '?' + exported : ''}';`
          })
          .join(''),
      )
    },
    async resolveId(source, importer) {
      const [name, exported] = source.split('?')
      if (!exported) return
      if (name === 'ionicons/icons') return source
      if (name === kit) return (await this.resolve(name, importer))!.id + '?' + exported
    },
    load(id) {
      const icon = /^ionicons\/icons\?(\w+)$/.exec(id)?.[1]
      if (icon) return `export const ${icon} = ${JSON.stringify(icons[icon as keyof typeof icons])}`
    },
  }
}
