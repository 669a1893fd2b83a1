import type { Plugin } from 'vite'

/** Builds the app for tests without the developer's own settings, which may be in `.env.local` or in their shell. */
export const ignoreOwnSettingsInTests = (): Plugin => ({
  name: 'ignore-own-settings',
  config(_config, { mode }) {
    if (mode !== 'test') return
    for (const name in process.env) if (name.startsWith('VITE_')) delete process.env[name]
    // `social-connect-twitter.html` has an address with `%VITE_SITE_HOST%`, which Vite replaces only if this is defined.
    process.env.VITE_SITE_HOST = ''
    return { envDir: false }
  },
})
