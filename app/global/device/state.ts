import { reactive, ref } from 'vue'
import { Capacitor, SystemBars, SystemBarType } from '@capacitor/core'
import { Keyboard } from '@capacitor/keyboard'
import { type ConnectionStatus, Network } from '@capacitor/network'
import { SplashScreen } from '@capacitor/splash-screen'
import { $site } from '@/settings/site'

/** What the phone is doing. */
export const device = reactive({
  isInBackground: false,
  keyboardHeight: 0,
  isOnline: true,
})

const minutes = ref(0)

/** What draws "today" or "2 hours ago" by this is drawn anew each minute and when the app comes back. */
export function getNow(): Date {
  void minutes.value
  return new Date()
}

const isIos = Capacitor.getPlatform() === 'ios'
const isPhone = Capacitor.isNativePlatform()

/** Android refuses when nothing has the focus: then there is none to close. */
export async function closeKeyboard(): Promise<void> {
  if (isPhone) await Keyboard.hide().catch(() => {})
}

/** For a text box that has just got the focus without being tapped. An iPhone does it by itself. */
export async function showKeyboard(): Promise<void> {
  if (isPhone) await Keyboard.show().catch(() => {})
}

export function startDevice(): void {
  const follow = ({ connectionType }: ConnectionStatus) => {
    $site.isOnline = device.isOnline = connectionType !== 'none'
  }
  void Network.addListener('networkStatusChange', follow)
  Network.getStatus().then(follow, () => {})

  setInterval(() => minutes.value++, 60_000)
  document.addEventListener('visibilitychange', () => {
    minutes.value++
    device.isInBackground = document.hidden
  })
  if (!isPhone) return
  void Keyboard.addListener('keyboardWillShow', info => (device.keyboardHeight = info.keyboardHeight))
  void Keyboard.addListener('keyboardWillHide', () => (device.keyboardHeight = 0))
  if (isIos) {
    void Keyboard.setAccessoryBarVisible({ isVisible: true })
    void SystemBars.hide({ bar: SystemBarType.StatusBar })
  }
}

/** The first screen needs a moment to draw itself under the splash screen. */
export function hideSplash(): void {
  if (isPhone) setTimeout(() => void SplashScreen.hide(), isIos ? 500 : 1500)
}
