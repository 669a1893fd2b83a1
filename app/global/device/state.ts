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

/** The keyboard is in the middle of a word, which it may still change. */
let isComposing = false

/**
 * Completes that word, as a box does when it loses the focus. A tap such as that on "Send" leaves the focus there, but
 * empties the box: then Samsung's keyboard would put the word back with the next letter, and an iPhone take no more letters.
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
  // `v-model` must not hear of it, or it would wait until the word is complete. Android's keyboards compose each one, and
  // "Send" would leave out the last.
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
