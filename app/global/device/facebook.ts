import { Capacitor, registerPlugin } from '@capacitor/core'

/**
 * The part of the plug-in `@capacitor-community/facebook-login` that the app uses. Only builds with this sign-in have
 * it.
 */
interface FacebookPlugin {
  setAutoLogAppEventsEnabled: (options: { enabled: boolean }) => Promise<void>
  setAdvertiserIDCollectionEnabled: (options: { enabled: boolean }) => Promise<void>
  logout: () => Promise<void>
  /** Returns no token if the person has cancelled. */
  login: (options: { permissions: string[] }) => Promise<{ accessToken?: { token: string } | null }>
  getProfile: (options: { fields: string[] }) => Promise<FacebookProfile>
}

export interface FacebookProfile {
  id?: string
  email?: string
  /** For example "03/25/1990". Some members share only a part of it. */
  birthday?: string
  first_name?: string
  last_name?: string
  name?: string
  gender?: string
  picture?: { data?: { url?: string } }
}

const NAME = 'FacebookLogin'
const plugin = registerPlugin<FacebookPlugin>(NAME)

export const facebook = {
  /** Not on iPhones, because the plug-in returns another kind of token there, which the server can't check. */
  isAvailable: (): boolean =>
    !!import.meta.env.VITE_FACEBOOK_APP_ID &&
    Capacitor.getPlatform() === 'android' &&
    Capacitor.isPluginAvailable(NAME),

  /** Returns the token with which the server checks who this is. */
  async login(permissions: string[]): Promise<string | undefined> {
    // Facebook must learn who signs in, and nothing else. Not awaited, because the plug-in never resolves these two calls.
    void plugin.setAutoLogAppEventsEnabled({ enabled: false })
    void plugin.setAdvertiserIDCollectionEnabled({ enabled: false })
    // The last session may belong to another person who has used this phone.
    await plugin.logout().catch(() => {})
    return (await plugin.login({ permissions })).accessToken?.token
  },

  getProfile: (fields: string[]): Promise<FacebookProfile> => plugin.getProfile({ fields }),
}
