import { alertController, toastController } from '@ionic/vue'
import { Haptics } from '@capacitor/haptics'
import { playBeep } from '@/global/device/beep'
import { plainLines } from '@/global/text/markup'
import { t } from '@/global/language/language'

interface PromptResult {
  buttonIndex: number
  input1: string
}

/** Shows an alert and answers the number of the pressed button, from 1. The back key counts as the last one. */
async function open(message: unknown, title: string, labels: string[], input?: string): Promise<PromptResult> {
  // The site writes its messages as markup.
  const text = plainLines(message)
  const buttons = labels.map((label, i) => ({ text: t(label), role: `button-${i + 1}` }))
  const alert = await alertController.create({
    header: t(title),
    ...(input === undefined
      ? { message: text }
      : { subHeader: text, inputs: [{ name: 'input1', type: 'text', value: input }] }),
    // Two stand side by side with the way out on the left; more stand one below the other.
    buttons: buttons.length === 2 ? buttons.reverse() : buttons,
  })
  await alert.present()
  // What was typed counts from the tap on, not from when the box has faded.
  const { role, data } = await (input === undefined ? alert.onDidDismiss() : alert.onWillDismiss())
  const pressed = /^button-(\d+)$/.exec(role ?? '')?.[1]
  return { buttonIndex: pressed ? +pressed : labels.length, input1: data?.values?.input1 ?? '' }
}

/** By what they say. Several requests of one screen may fail alike, and are confirmed together. */
const alerts = new Map<string, Promise<unknown>>()

let toastShown: HTMLIonToastElement | undefined

/** The one way in which screens speak to the member outside their own markup. */
export const $modal = {
  async alert(message?: unknown, title = 'Alert', button = 'OK'): Promise<void> {
    const text = plainLines(message)
    const shown = alerts.get(text) ?? open(message, title, [button]).finally(() => alerts.delete(text))
    alerts.set(text, shown)
    await shown
  },

  /** Answers the number of the pressed button, from 1. */
  async confirm(message: string, title = 'Confirm', labels = ['OK', 'Cancel']): Promise<number> {
    return (await open(message, title, labels)).buttonIndex
  },

  /** The short form of `confirm`: true for "OK". */
  async ask(message: string): Promise<boolean> {
    return (await $modal.confirm(message)) === 1
  },

  prompt(message: string, title = 'Prompt', labels = ['OK', 'Cancel'], text = ''): Promise<PromptResult> {
    return open(message, title, labels, text)
  },

  /** A short message at the bottom; a new one takes the place of the last. */
  async toast(message: string): Promise<void> {
    const toast = await toastController.create({
      message: plainLines(message),
      duration: 2000,
      position: 'bottom',
      cssClass: 'toast',
    })
    // What is being typed, and the way home, stay in reach. The kit's anchor would take the toast along when it goes.
    const foot = [...document.querySelectorAll<HTMLElement>('.page-foot')].at(-1)
    toast.style.height = `calc(100% - ${foot?.offsetHeight ?? 0}px)`
    const last = toastShown
    toastShown = toast
    await last?.dismiss()
    if (toastShown === toast) await toast.present()
    else toast.remove()
  },

  /** Takes it away early: it would cover what comes up from below. */
  clearToast(): void {
    const last = toastShown
    toastShown = undefined
    void last?.dismiss()
  },

  beep(times = 1): void {
    playBeep(times)
  },

  vibrate(duration: number): void {
    Haptics.vibrate({ duration }).catch(() => {})
  },
}
