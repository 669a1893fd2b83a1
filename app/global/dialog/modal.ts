import { alertController, toastController } from '@ionic/vue'
import { Haptics } from '@capacitor/haptics'
import { plainLines } from '@/global/text/markup'
import { type English, type Sentence, t } from '@/global/language/language'
import { showOverlay } from './show-overlay'

interface PromptResult {
  buttonIndex: number
  input1: string
}

/**
 * Shows an alert. With `typed`, it has a text box, and `typed.text` is its text. Returns the number of the tapped button,
 * starting at 1, or undefined if the alert was closed by the back key or by a link to another screen. Links don't close
 * an alert with a single button, because the member has to read its message.
 */
async function openAlert(
  message: unknown,
  title: Sentence,
  labels: English[],
  typed?: { text: string },
): Promise<number | undefined> {
  // Messages from the server are HTML.
  const text = plainLines(message)
  const createAlert = (close: (button: number) => void) => {
    const buttons = labels.map((label, i) => ({ text: t(label), handler: () => close(i + 1) }))
    // The keyboard's "Go" key does the same as the first button.
    const onKeyPress = ({ key }: KeyboardEvent) => key === 'Enter' && close(1)
    const onInput = ({ target }: Event) => (typed!.text = (target as HTMLInputElement).value)
    const attributes = { 'aria-label': t(title), enterkeyhint: 'go', onKeyPress, onInput }
    return alertController.create({
      header: t(title),
      ...(typed ? { subHeader: text, inputs: [{ type: 'text', value: typed.text, attributes }] } : { message: text }),
      // Ionic puts two buttons side by side, where "Cancel" belongs on the left. It stacks three or more in their order.
      buttons: buttons.length === 2 ? buttons.reverse() : buttons,
    })
  }
  return showOverlay<number>(createAlert, { stays: labels.length === 1 })
}

/** The open alerts by their text. If several requests fail with the same message, it's shown only once. */
const openAlerts = new Map<string, Promise<unknown>>()

let currentToast: HTMLIonToastElement | undefined

/** All alerts, questions and short messages of the app. */
export const $modal = {
  async alert(message?: unknown, title: Sentence = 'Alert', button: English = 'OK'): Promise<void> {
    const text = plainLines(message)
    const shown = openAlerts.get(text) ?? openAlert(message, title, [button]).finally(() => openAlerts.delete(text))
    openAlerts.set(text, shown)
    await shown
  },

  /** Returns the number of the tapped button, starting at 1. Closing the dialog in any other way counts as the last one. */
  async confirm(message: string, title: English = 'Confirm', labels: English[] = ['OK', 'Cancel']): Promise<number> {
    return (await openAlert(message, title, labels)) ?? labels.length
  },

  /** The short form of `confirm`: true for "OK". */
  async ask(question: Sentence): Promise<boolean> {
    return (await $modal.confirm(t(question))) === 1
  },

  /**
   * Asks for a line of text. Returns it with the number of the tapped button. If the dialog is closed in any other way,
   * the text stays in `typed`, with which the next dialog can begin.
   */
  async prompt(
    message: string,
    title: English = 'Prompt',
    labels: English[] = ['OK', 'Cancel'],
    typed = { text: '' },
  ): Promise<PromptResult> {
    const button = await openAlert(message, title, labels, typed)
    if (!button) return { buttonIndex: labels.length, input1: '' }
    const input1 = typed.text
    typed.text = ''
    return { buttonIndex: button, input1 }
  },

  /** Shows a short message near the bottom of the screen for two seconds. A new message replaces the last one. */
  async toast(message: string): Promise<void> {
    const toast = await toastController.create({
      message: plainLines(message),
      duration: 2000,
      position: 'bottom',
      cssClass: 'toast',
    })
    const last = currentToast
    currentToast = toast
    await last?.dismiss()
    if (currentToast === toast) await toast.present()
    // The next toast has replaced this one before it could open, or `clearToast` was called.
    else toast.remove()
  },

  /** Hides the toast. Call this before something opens at the bottom of the screen, where the toast would cover it. */
  clearToast(): void {
    const last = currentToast
    currentToast = undefined
    void last?.dismiss()
  },

  async beep(times = 1): Promise<void> {
    const { playBeep } = await import('@/global/device/beep')
    playBeep(times)
  },

  vibrate(duration: number): void {
    Haptics.vibrate({ duration }).catch(() => {})
  },
}
