import type { English } from '@/global/language/language'
import { useDraft } from '@/global/visit/draft'
import { onDestroyed, visits } from '@/global/visit/while-open'
import { $modal } from './modal'

/**
 * Asks for a line of text in a dialog, and returns it if `isAccepted` returns something truthy for it. A rejected text is
 * filled in again when the dialog opens the next time, until the member leaves the screen. If a link to another screen
 * closes the dialog while they are typing, their text is kept until they come back.
 */
export async function askForText(
  message: string,
  title: English,
  isAccepted: (text: string) => unknown,
): Promise<string | undefined> {
  const [visit] = visits.value
  const typed = useDraft(`${title} ${location.hash}`).held
  const { buttonIndex, input1 } = await $modal.prompt(message, title, undefined, typed)
  const text = input1.trim()
  if (buttonIndex !== 1 || !text) return
  if (await isAccepted(text)) return text
  if (visits.value[0] !== visit) return
  typed.text = text
  // When the member leaves the screen, the rejected text is dropped, unless they have typed something else since.
  onDestroyed(() => {
    if (typed.text === text) typed.text = ''
  })
}
