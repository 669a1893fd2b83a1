import { Capacitor, registerPlugin } from '@capacitor/core'

/** What the app uses of `@capacitor-community/facebook-login`, which only builds with this sign-in have. */
interface FacebookPlugin {
  setAutoLogAppEventsEnabled: (options: { enabled: boolean }) => Promise<void>
  setAdvertiserIDCollectionEnabled: (options: { enabled: boolean }) => Promise<void>
  logout: () => Promise<void>
  /** Answers no token if the person has changed their mind. */
  login: (options: { permissions: string[] }) => Promise<{ accessToken?: { token: string } | null }>
  getProfile: (options: { fields: string[] }) => Promise<FacebookProfile>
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

const NAME = 'FacebookLogin'
const plugin = registerPlugin<FacebookPlugin>(NAME)

export const facebook = {
  /** On iPhones the plug-in answers no token that the site could check. */
  isAvailable: (): boolean =>
    !!import.meta.env.VITE_FACEBOOK_APP_ID &&
    Capacitor.getPlatform() === 'android' &&
    Capacitor.isPluginAvailable(NAME),

  /** Answers the token with which the site checks who this is. */
  async login(permissions: string[]): Promise<string | undefined> {
    // Facebook learns who signs in, and nothing else. The plug-in never answers these two.
    void plugin.setAutoLogAppEventsEnabled({ enabled: false })
    void plugin.setAdvertiserIDCollectionEnabled({ enabled: false })
    // An older session may be that of another person who has used this phone.
    await plugin.logout().catch(() => {})
    return (await plugin.login({ permissions })).accessToken?.token
  },

  getProfile: (fields: string[]): Promise<FacebookProfile> => plugin.getProfile({ fields }),
}
