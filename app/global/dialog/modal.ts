import { alertController, toastController } from '@ionic/vue'
import { Haptics } from '@capacitor/haptics'
import { playBeep } from '@/global/device/beep'
import { plainLines } from '@/global/text/markup'
import { type English, type Sentence, t } from '@/global/language/language'
import { present } from './present'

interface PromptResult {
  buttonIndex: number
  input1: string
}

/**
 * Shows an alert and answers the number of the tapped button, from 1, or nothing if the back key or a link that leads to
 * another screen has closed it. An alert with a single button only tells something: it stays until the member has read
 * it. `box` holds what is typed.
 */
async function open(
  message: unknown,
  title: Sentence,
  labels: English[],
  box?: { text: string },
): Promise<number | undefined> {
  // The site's messages are markup.
  const text = plainLines(message)
  const create = (answer: (button: number) => void) => {
    const buttons = labels.map((label, i) => ({ text: t(label), handler: () => answer(i + 1) }))
    // The keyboard's "Go" is the first button.
    const onKeyPress = ({ key }: KeyboardEvent) => key === 'Enter' && answer(1)
    const onInput = ({ target }: Event) => (box!.text = (target as HTMLInputElement).value)
    const attributes = { 'aria-label': t(title), enterkeyhint: 'go', onKeyPress, onInput }
    return alertController.create({
      header: t(title),
      ...(box ? { subHeader: text, inputs: [{ type: 'text', value: box.text, attributes }] } : { message: text }),
      // Two buttons stand side by side, with "Cancel" on the left. More stand one below the other, in their order.
      buttons: buttons.length === 2 ? buttons.reverse() : buttons,
    })
  }
  return present<number>(create, { stays: labels.length === 1 })
}

/**
 * The open alerts by their texts. Several requests may fail in the same way at once: the member reads that only once.
 */
const alerts = new Map<string, Promise<unknown>>()

let toastShown: HTMLIonToastElement | undefined

/**
 * A toast stands above the foot of the page and its floating button, where the member may be typing or want to tap. The
 * kit can anchor it there, but then it would go with the page.
 */
function keepFootFree(toast: HTMLElement) {
  const foot = [...document.querySelectorAll<HTMLElement>('.page-foot')].at(-1)
  const button = foot?.parentElement!.querySelector<HTMLElement>('.float-button')
  const room = button?.offsetParent ? button.offsetParent.clientHeight - button.offsetTop : 0
  toast.style.height = `calc(100% - ${(foot?.offsetHeight ?? 0) + room}px)`
}

/** All alerts, questions and short messages of the app. */
export const $modal = {
  async alert(message?: unknown, title: Sentence = 'Alert', button: English = 'OK'): Promise<void> {
    const text = plainLines(message)
    const shown = alerts.get(text) ?? open(message, title, [button]).finally(() => alerts.delete(text))
    alerts.set(text, shown)
    await shown
  },

  /** Answers the number of the tapped button, from 1. The back key counts as the last one, and so does a link. */
  async confirm(message: string, title: English = 'Confirm', labels: English[] = ['OK', 'Cancel']): Promise<number> {
    return (await open(message, title, labels)) ?? labels.length
  },

  /** The short form of `confirm`: true for "OK". */
  async ask(question: Sentence): Promise<boolean> {
    return (await $modal.confirm(t(question))) === 1
  },

  /** Answers the number of the tapped button and what was typed, which `typed` holds until then. */
  async prompt(
    message: string,
    title: English = 'Prompt',
    labels: English[] = ['OK', 'Cancel'],
    typed = { text: '' },
  ): Promise<PromptResult> {
    const button = await open(message, title, labels, typed)
    const input1 = button ? typed.text : ''
    if (button) typed.text = ''
    return { buttonIndex: button ?? labels.length, input1 }
  },

  /** A short message above the foot of the page. A new one takes the place of the last. */
  async toast(message: string): Promise<void> {
    const toast = await toastController.create({
      message: plainLines(message),
      duration: 2000,
      position: 'bottom',
      cssClass: 'toast',
    })
    let isOver = false
    void toast.onDidDismiss().then(() => (isOver = true))
    // The next screen may have another foot, and that may come late.
    const follow = () => {
      keepFootFree(toast)
      if (!isOver) requestAnimationFrame(follow)
    }
    follow()
    const last = toastShown
    toastShown = toast
    await last?.dismiss()
    if (toastShown === toast) await toast.present()
    else {
      isOver = true
      toast.remove()
    }
  },

  /** To be called before something opens from below, which the toast would cover. */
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
