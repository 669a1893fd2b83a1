import { reactive, ref, watch } from 'vue'
import { Capacitor, SystemBars, SystemBarType } from '@capacitor/core'
import { Keyboard } from '@capacitor/keyboard'
import { type ConnectionStatus, Network } from '@capacitor/network'
import { SplashScreen } from '@capacitor/splash-screen'

/** The state of the phone, for the whole app. */
export const device = reactive({
  isInBackground: false,
  keyboardHeight: 0,
  isOnline: true,
  /**
   * "wifi", "cellular" and so on, or empty while a Wi-Fi waits for the member to sign in. When it changes, open connections
   * are dead, although no event says so. Undefined until the phone has reported it.
   */
  network: undefined as string | undefined,
})

/** Calls `run` when the phone has changed to another network that works. Returns the function that ends this. */
export const onNetworkChange = (run: () => void): (() => void) =>
  watch(
    () => device.network,
    (network, networkBefore) => {
      if (network && networkBefore !== undefined) run()
    },
  )

const minutes = ref(0)

/**
 * The current time, for texts such as "2 hours ago". Vue renders them again each minute, and when the app returns to
 * the foreground.
 */
export function getReactiveNow(): Date {
  void minutes.value
  return new Date()
}

const isIos = Capacitor.getPlatform() === 'ios'
const isPhone = Capacitor.isNativePlatform()

/** Errors are ignored, because Android reports one if no keyboard is open. */
export async function closeKeyboard(): Promise<void> {
  if (isPhone) await Keyboard.hide().catch(() => {})
}

/** Opens the keyboard for a text box that has the focus without having been tapped. An iPhone does that by itself. */
export async function showKeyboard(): Promise<void> {
  if (isPhone) await Keyboard.show().catch(() => {})
}

/** Whether the keyboard is still composing a word, which it may change. */
let isComposing = false

/**
 * Ends the composition of a word, by taking the focus from its text box for a moment. A tap on "Send"
 * empties the box but leaves the focus there. Without this, Samsung's keyboard would put the word back with the next
 * letter, and an iPhone would accept no more letters.
 */
function endComposition({ target }: Event): void {
  const box = document.activeElement as HTMLElement
  if (!isComposing || box.contains(target as Node)) return
  box.blur()
  box.focus({ preventScroll: true })
}

function watchNetwork() {
  const updateNetwork = ({ connected, connectionType }: ConnectionStatus) => {
    // Not `connected`: on Android, that depends on a server that some networks block, although the site can be reached.
    device.isOnline = connectionType !== 'none'
    device.network = connected ? connectionType : ''
  }
  void Network.addListener('networkStatusChange', updateNetwork)
  Network.getStatus().then(updateNetwork, () => {})
}

function watchForeground() {
  document.addEventListener('visibilitychange', () => {
    minutes.value++
    device.isInBackground = document.hidden
    // Android closes the keyboard when the app goes to the background, and may send no event for it.
    if (document.hidden && !isIos) device.keyboardHeight = 0
  })
}

function bypassComposition() {
  // Hides this event from `v-model`, which would wait until the word is complete. Android's keyboards compose every
  // word, so "Send" would leave out the last one.
  const hideComposition = (event: Event) => {
    event.stopPropagation()
    isComposing = true
  }
  document.addEventListener('compositionstart', hideComposition, true)
  document.addEventListener('compositionend', () => (isComposing = false), true)
  // An iPhone needs a moment to complete the word, so `click` would be too late.
  document.addEventListener(isIos ? 'pointerup' : 'click', endComposition, true)
}

/** Keeps `device` up to date, and sets up the phone's keyboard. */
export function setUpDevice(): void {
  setInterval(() => minutes.value++, 60_000)
  watchNetwork()
  watchForeground()
  bypassComposition()
  if (!isPhone) return
  void Keyboard.addListener('keyboardWillShow', info => (device.keyboardHeight = info.keyboardHeight))
  void Keyboard.addListener('keyboardWillHide', () => (device.keyboardHeight = 0))
  if (isIos) {
    void Keyboard.setAccessoryBarVisible({ isVisible: true })
    void SystemBars.hide({ bar: SystemBarType.StatusBar })
  }
}

/**
 * To be called when the first screen has been rendered. It uses a timer and not an animation frame, because Android may
 * draw no frames under the splash screen.
 */
export function hideSplash(): void {
  if (isPhone) setTimeout(() => void SplashScreen.hide())
}
