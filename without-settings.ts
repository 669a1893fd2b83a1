import type { Plugin } from 'vite'

/** The tests are about an app without settings. Whoever runs them may have some, in `.env.local` or in their shell. */
export const withoutSettings = (): Plugin => ({
  name: 'without-settings',
  config(_config, { mode }) {
    if (mode !== 'test') return
    for (const name in process.env) if (name.startsWith('VITE_')) delete process.env[name]
    process.env.VITE_SITE_HOST = ''
    return { envDir: false }
  },
})
