import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { compileAtOnce } from './build/compile-at-once.ts'
import { bundleSignUpScreen } from './build/bundle-sign-up-screen.ts'
import { splitIonic } from './build/split-ionic.ts'
import { ignoreOwnSettingsInTests } from './build/ignore-own-settings.ts'
import { sitePlugin } from './site/server.ts'

export default defineConfig({
  plugins: [
    // Templates refer to files in `public/` by plain addresses, because tests on Windows can't load them as modules.
    vue({ features: { optionsAPI: false }, template: { transformAssetUrls: { includeAbsolute: false } } }),
    sitePlugin(),
    splitIonic(/\/ui\/kit\//),
    bundleSignUpScreen(),
    compileAtOnce(),
    ignoreOwnSettingsInTests(),
  ],
  resolve: {
    alias: [
      { find: 'ionicons/components/ion-icon.js', replacement: `${import.meta.dirname}/app/global/ui/icon-element.ts` },
      // Not an absolute path: on Windows its letters can differ in case, and a file would then be loaded twice.
      { find: '@', replacement: '/app' },
      // The date library's ES modules, so that each of its languages loads only when it's needed.
      { find: /^dayjs$/, replacement: 'dayjs/esm/index.js' },
      { find: /^dayjs\/plugin\/(\w+)$/, replacement: 'dayjs/esm/plugin/$1/index.js' },
    ],
  },
  server: { port: 8100, host: '127.0.0.1' },
  preview: { port: 8100, host: '127.0.0.1' },
  build: {
    // The oldest phones that the app runs on. The README and `public/first.js` name them, too.
    target: ['ios15.5', 'chrome105'],
    // Only browsers before iOS 17 need this, to load scripts earlier. On phones, the scripts are part of the app.
    modulePreload: { polyfill: false },
    rolldownOptions: {
      // Circular imports fail the build. With them, the order in which files run would depend on the screen that opens
      // first, so the app would break on some screens only.
      checks: { circularDependency: true },
      onLog(level, log, tell) {
        if (log.code === 'CIRCULAR_DEPENDENCY' && !log.ids?.[0]?.includes('/node_modules/'))
          throw new Error(log.message)
        tell(level, log)
      },
      input: ['index.html', 'social-connect-twitter.html'],
      // The first script lists hundreds of files by name, and the hashes in these names can't be compressed. So they are
      // short, and Ionic's files, whose own names are hashes, are all called "ionic".
      output: { chunkFileNames: ({ name }) => `assets/${name.startsWith('p-') ? 'ionic' : '[name]'}-[hash:7].js` },
      treeshake: {
        // Ionic's modules only define components. Unless the build knows that, the first page loads all of them.
        moduleSideEffects: [{ test: /@ionic|ionicons|@stencil/, sideEffects: false }],
        // Otherwise the first page would also load those of Capacitor's plug-ins that the app doesn't use.
        manualPureFunctions: ['defineComponent', 'registerPlugin'],
      },
    },
  },
  test: {
    // Test files share their worker, because a browser or a jsdom page is slow to start.
    isolate: false,
    // Newer versions of Node have their own `localStorage`, which would hide that of jsdom.
    execArgv: process.allowedNodeEnvironmentFlags.has('--webstorage') ? ['--no-webstorage'] : [],
    // Long timeouts, because tests can be slow on a machine that is shared with others.
    testTimeout: 120_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
    retry: 1,
    // Passed tests log the errors that they provoke. Showing them would bury the output of a failed test.
    silent: 'passed-only',
    projects: [
      {
        extends: true,
        test: {
          name: 'app',
          include: ['{app,site}/**/*.test.ts'],
          environment: 'jsdom',
          setupFiles: 'test/fresh.ts',
          // A short interval: jsdom draws nothing, so what a test waits for is there almost at once.
          expect: { poll: { interval: 10, timeout: 30_000 } },
          // These packages keep state, so they are reloaded together with the app for each test file.
          server: { deps: { inline: ['dayjs', '@capacitor/core'] } },
        },
      },
      { extends: true, test: { name: 'journeys', include: ['test/*.test.ts'] } },
      {
        extends: true,
        // Each of these tests has several pages open at once, so more workers would only slow each other down.
        test: {
          name: 'walks',
          include: ['test/walks/**/*.test.ts'],
          maxWorkers: 3,
          sequence: { groupOrder: 1 },
          // On a machine with two cores, a test takes ten minutes.
          testTimeout: 40 * 60_000,
        },
      },
    ],
  },
})
