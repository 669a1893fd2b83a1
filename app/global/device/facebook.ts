import { Capacitor, registerPlugin } from '@capacitor/core'

/** The functions of the plug-in in the phone project. It asks the member in a window of its own. */
interface FacebookPlugin {
  /** Fails when the device holds no Facebook session. */
  getAccessToken: () => Promise<unknown>
  logout: () => Promise<unknown>
  login: (options: { appId: string; permissions: string[] }) => Promise<FacebookLogin>
  api: (options: { path: string; permissions: string[] }) => Promise<FacebookProfile>
}

interface FacebookLogin {
  authResponse?: { accessToken?: string }
}

export interface FacebookProfile {
  id?: string
  email?: string
  /** "03/25/1990". Some members show only a part of it. */
  birthday?: string
  first_name?: string
  last_name?: string
  name?: string
  gender?: string
  picture?: { data?: { url?: string } }
}

const NAME = 'FacebookConnect'
const plugin = registerPlugin<FacebookPlugin>(NAME)
const appId: string = import.meta.env.VITE_FACEBOOK_APP_ID || ''

export const facebook = {
  isAvailable: (): boolean => !!appId && Capacitor.isPluginAvailable(NAME),

  /** Ends an older Facebook session first: it may be that of another person who has used this phone. */
  async login(permissions: string[]): Promise<FacebookLogin> {
    const hasSession = await plugin.getAccessToken().then(
      () => true,
      () => false,
    )
    if (hasSession) await plugin.logout().catch(() => {})
    return plugin.login({ appId, permissions })
  },

  getProfile: (path: string): Promise<FacebookProfile> => plugin.api({ path, permissions: [] }),
}
