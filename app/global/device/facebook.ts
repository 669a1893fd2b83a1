import { Capacitor, registerPlugin } from '@capacitor/core'

/** What the phone project's plug-in has to offer. It asks the member in a window of its own. */
interface FacebookPlugin {
  /** Fails when the device holds no Facebook session. */
  getAccessToken: () => Promise<unknown>
  logout: () => Promise<unknown>
  login: (options: { appId: string; permissions: string[] }) => Promise<FacebookLogin>
  api: (options: { path: string; permissions: string[] }) => Promise<FacebookProfile>
}

export interface FacebookLogin {
  authResponse?: { accessToken?: string }
}

export interface FacebookProfile {
  id?: string
  email?: string
  /** Month, day and year with slashes between them. Some members show only a part of it. */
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

  /** Always asks anew: whoever holds the phone may not be whoever used Facebook on it last. */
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
