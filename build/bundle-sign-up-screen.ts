import type { Plugin, Rolldown } from 'vite'

/** The first screen for anyone who isn't signed in. */
const ENTRY = '/app/module/user/entry/signup-page.vue'

const findImportedModules = (
  start: string,
  getInfo: Rolldown.PluginContext['getModuleInfo'],
  found = new Set<string>(),
) => {
  if (!found.has(start)) {
    found.add(start)
    getInfo(start)?.importedIds.forEach(id => findImportedModules(id, getInfo, found))
  }
  return found
}

/**
 * Bundles the app's own modules of the sign-up screen into one file, and tells `public/first.js` which files that screen
 * needs. By default, the build puts modules that several screens share into separate files. Other screens share most modules
 * of the sign-up screen, so that screen would have to load dozens of small files.
 */
export function bundleSignUpScreen(): Plugin {
  let root = ''
  /** The modules of the screen. `buildEnd` finds them, and after that the build forms the `groups` below. */
  let entry = new Set<string>()
  return {
    name: 'bundle-sign-up-screen',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            codeSplitting: {
              includeDependenciesRecursively: false,
              groups: [
                // Excludes the HTML pages' own scripts. Otherwise, `social-connect-twitter.html` would also start the app.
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
      entry = findImportedModules(root + ENTRY, this.getModuleInfo)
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
