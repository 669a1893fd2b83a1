import type { Plugin, Rolldown } from 'vite'

const ENTRY = '/app/module/user/entry/signup-page.vue'

const findModules = (start: string, getInfo: Rolldown.PluginContext['getModuleInfo'], found = new Set<string>()) => {
  if (!found.has(start)) {
    found.add(start)
    getInfo(start)?.importedIds.forEach(id => findModules(id, getInfo, found))
  }
  return found
}

/**
 * Later screens share most of what the sign-up is made of, so it would come in dozens of small files. This puts our own
 * into one, and tells `public/first.js` what to load.
 */
export function oneEntry(): Plugin {
  let root = ''
  let entry = new Set<string>()
  return {
    name: 'one-entry',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            codeSplitting: {
              includeDependenciesRecursively: false,
              groups: [
                // Without the pages themselves: another one would run the app along with its own script.
                { name: 'first', tags: ['$initial'], test: id => !/\.html|polyfill/.test(id) },
                { name: 'entry', test: id => entry.has(id) && id.startsWith(`${root}/app/`) },
              ],
            },
          },
        },
      },
    }),
    configResolved: config => void (root = config.root),
    buildEnd() {
      entry = findModules(root + ENTRY, this.getModuleInfo)
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        for (const file of Object.values(bundle ?? {})) {
          if (file.type !== 'chunk' || !file.moduleIds.includes(root + ENTRY)) continue
          const files = [file.fileName, ...file.imports, ...(file.viteMetadata?.importedCss ?? [])]
          const others = files.filter(name => !html.includes(name)).map(name => `/${name}`)
          return html.replace('src="/first.js"', `$& data-entry="${others.join(' ')}"`)
        }
      },
    },
  }
}
