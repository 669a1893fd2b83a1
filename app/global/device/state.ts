import { reactive, ref } from 'vue'
import { Capacitor, SystemBars, SystemBarType } from '@capacitor/core'
import { Keyboard } from '@capacitor/keyboard'
import { type ConnectionStatus, Network } from '@capacitor/network'
import { SplashScreen } from '@capacitor/splash-screen'

/** What the phone is doing. */
export const device = reactive({
  isInBackground: false,
  keyboardHeight: 0,
  isOnline: true,
  /** "wifi", "cellular" … On another network, what was connected before is dead, although nothing says so. */
  network: '',
})

const minutes = ref(0)

/**
 * The time for texts such as "2 hours". Whatever is drawn with it is drawn again each minute, and when the app
 * comes back.
 */
export function getNow(): Date {
  void minutes.value
  return new Date()
}

const isIos = Capacitor.getPlatform() === 'ios'
const isPhone = Capacitor.isNativePlatform()

/** Android fails when no keyboard is open. That does no harm. */
export async function closeKeyboard(): Promise<void> {
  if (isPhone) await Keyboard.hide().catch(() => {})
}

/** For a text box that has the focus without having been tapped. An iPhone opens the keyboard by itself. */
export async function showKeyboard(): Promise<void> {
  if (isPhone) await Keyboard.show().catch(() => {})
}

/** Whether the keyboard is composing a word. */
let isComposing = false

/**
 * A tap may leave the focus in the box and yet empty or change it, as "Send" does. In the middle of a word, Samsung's
 * keyboard would put that back with the next letter, and an iPhone take no more letters. It ends when the focus leaves.
 */
function endWord({ target }: Event): void {
  const box = document.activeElement as HTMLElement
  if (!isComposing || box.contains(target as Node)) return
  box.blur()
  box.focus({ preventScroll: true })
}

export function startDevice(): void {
  const follow = ({ connectionType }: ConnectionStatus) => {
    device.isOnline = connectionType !== 'none'
    device.network = connectionType
  }
  void Network.addListener('networkStatusChange', follow)
  Network.getStatus().then(follow, () => {})

  setInterval(() => minutes.value++, 60_000)
  document.addEventListener('visibilitychange', () => {
    minutes.value++
    device.isInBackground = document.hidden
    // Android closes the keyboard along with the app, and may not say so.
    if (document.hidden && !isIos) device.keyboardHeight = 0
  })
  // Android's keyboards compose each word, and `v-model` waits until it's complete: "Send" left out the last one.
  const compose = (event: Event) => {
    event.stopPropagation()
    isComposing = true
  }
  document.addEventListener('compositionstart', compose, true)
  document.addEventListener('compositionend', () => (isComposing = false), true)
  // An iPhone needs a moment to end it: with the click, it would come too late.
  document.addEventListener(isIos ? 'pointerup' : 'click', endWord, true)
  if (!isPhone) return
  void Keyboard.addListener('keyboardWillShow', info => (device.keyboardHeight = info.keyboardHeight))
  void Keyboard.addListener('keyboardWillHide', () => (device.keyboardHeight = 0))
  if (isIos) {
    void Keyboard.setAccessoryBarVisible({ isVisible: true })
    void SystemBars.hide({ bar: SystemBarType.StatusBar })
  }
}

/** As soon as the first screen stands. Not with a frame: under the splash screen, Android may draw none. */
export function hideSplash(): void {
  if (isPhone) setTimeout(() => void SplashScreen.hide())
}
