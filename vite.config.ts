import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { compileAtOnce } from './build/compile-at-once.ts'
import { oneEntry } from './build/one-entry.ts'
import { splitKit } from './build/split-kit.ts'
import { withoutSettings } from './build/without-settings.ts'
import { sitePlugin } from './site/server.ts'

export default defineConfig({
  plugins: [
    // What lies in `public/` keeps its address: made into modules, it can't be loaded by tests on Windows.
    vue({ features: { optionsAPI: false }, template: { transformAssetUrls: { includeAbsolute: false } } }),
    sitePlugin(),
    splitKit(/\/ui\/kit\//),
    oneEntry(),
    compileAtOnce(),
    withoutSettings(),
  ],
  resolve: {
    alias: [
      { find: 'ionicons/components/ion-icon.js', replacement: `${import.meta.dirname}/app/global/ui/icon-element.ts` },
      // Not the whole path: Windows takes one in any case, and a file by two of them would be there twice.
      { find: '@', replacement: '/app' },
      // The date library's ES modules, so that its languages load one by one.
      { find: /^dayjs$/, replacement: 'dayjs/esm/index.js' },
      { find: /^dayjs\/plugin\/(\w+)$/, replacement: 'dayjs/esm/plugin/$1/index.js' },
    ],
  },
  server: { port: 8100, host: '127.0.0.1' },
  preview: { port: 8100, host: '127.0.0.1' },
  build: {
    // The oldest phones, as the README and `public/first.js` name them.
    target: ['ios15.5', 'chrome105'],
    rolldownOptions: {
      // Which of such files begins first depends on who asks for them: then something is missing on some screens only.
      checks: { circularDependency: true },
      onLog(level, log, tell) {
        if (log.code === 'CIRCULAR_DEPENDENCY' && !log.ids?.[0]?.includes('/node_modules/'))
          throw new Error(log.message)
        tell(level, log)
      },
      input: ['index.html', 'social-connect-twitter.html'],
      treeshake: {
        // The kit's modules only define things: without this rule every component of the kit is in the first page.
        moduleSideEffects: [{ test: /@ionic|ionicons|@stencil/, sideEffects: false }],
        manualPureFunctions: ['defineComponent'],
      },
    },
  },
  test: {
    // What starts slowly, a browser or a page, starts once for many files.
    isolate: false,
    // Newer versions of Node have a storage of their own, which would hide the page's.
    execArgv: process.allowedNodeEnvironmentFlags.has('--webstorage') ? ['--no-webstorage'] : [],
    // A machine shared with others may hold up whatever a test waits for.
    testTimeout: 120_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
    retry: 1,
    // What the others log of the faults that they provoke would bury the one that fails.
    silent: 'passed-only',
    projects: [
      {
        extends: true,
        test: {
          name: 'app',
          include: ['{app,site}/**/*.test.ts'],
          environment: 'jsdom',
          setupFiles: 'test/fresh.ts',
          // Nothing is drawn here, so what a test waits for is there at once.
          expect: { poll: { interval: 10, timeout: 30_000 } },
          // What is taken along here belongs to the app, and begins anew with it.
          server: { deps: { inline: ['dayjs', '@capacitor/core'] } },
        },
      },
      { extends: true, test: { name: 'journeys', include: ['test/*.test.ts'] } },
      {
        extends: true,
        // Each has several pages open at once: more of them at a time would only hold each other up.
        test: {
          name: 'walks',
          include: ['test/walks/**/*.test.ts'],
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
          // With two cores, a walk takes ten minutes.
          testTimeout: 40 * 60_000,
        },
      },
    ],
  },
})
