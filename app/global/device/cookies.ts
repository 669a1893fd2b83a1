import { Capacitor, type CapacitorCookies, registerPlugin } from '@capacitor/core'

// The plug-in that `@capacitor/core` exports also has code for browsers, all of which would be a part of the first script.
const phoneCookies = registerPlugin<typeof CapacitorCookies>('CapacitorCookies')

/** Removes all cookies of the phone's app, or those of the page in a browser. */
export async function removeCookies(): Promise<void> {
  if (Capacitor.isNativePlatform()) return phoneCookies.clearAllCookies()
  const names = document.cookie.split(';').map(cookie => cookie.split('=')[0]!.trim())
  for (const name of names) document.cookie = `${name}=; max-age=0; path=/`
}
