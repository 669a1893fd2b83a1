import type { Plugin } from 'vite'

/** The tests are about an app without settings. Whoever runs them may have some, in `.env.local` or in their shell. */
export const withoutSettings = (): Plugin => ({
  name: 'without-settings',
  config(_config, { mode }) {
    if (mode !== 'test') return
    for (const name in process.env) if (name.startsWith('VITE_')) delete process.env[name]
    // A page has it in an address, where its name would stay if it were missing.
    process.env.VITE_SITE_HOST = ''
    return { envDir: false }
  },
})
