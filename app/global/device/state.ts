import { reactive } from 'vue'
import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { Keyboard } from '@capacitor/keyboard'
import { Network } from '@capacitor/network'
import { SplashScreen } from '@capacitor/splash-screen'
import { StatusBar } from '@capacitor/status-bar'
import { Site } from '@/settings/site'
import { $history } from '@/global/service/router'

/** What the phone is doing. A browser has no keyboard of its own and is never in the background here. */
export const device = reactive({
  isInBackground: false,
  isOnline: true,
  keyboardHeight: 0,
})

export const isIos = Capacitor.getPlatform() === 'ios'
const isPhone = Capacitor.isNativePlatform()

export async function closeKeyboard(): Promise<void> {
  if (isPhone) await Keyboard.hide()
}

export function startDevice(): void {
  const follow = ({ connected }: { connected: boolean }) => (device.isOnline = Site.isOnline = connected)
  void Network.addListener('networkStatusChange', follow)
  Network.getStatus().then(follow, () => {})

  void App.addListener('pause', () => (device.isInBackground = true))
  void App.addListener('resume', () => (device.isInBackground = false))

  // The kit offers the key to the top sheet, popup or menu first.
  document.addEventListener('ionBackButton', event => {
    const { register } = (event as CustomEvent<{ register: (priority: number, run: () => void) => void }>).detail
    register(0, () => $history.back())
  })

  if (!isPhone) return
  void Keyboard.addListener('keyboardWillShow', info => (device.keyboardHeight = info.keyboardHeight))
  void Keyboard.addListener('keyboardWillHide', () => (device.keyboardHeight = 0))
  if (isIos) {
    void Keyboard.setAccessoryBarVisible({ isVisible: true })
    void StatusBar.hide()
  }
}

/** The first screen needs a moment to draw itself under the splash screen. */
export function hideSplash(): void {
  if (isPhone) setTimeout(() => void SplashScreen.hide(), isIos ? 500 : 1500)
}
