import type { English } from '@/global/language/language'
import { useDraft } from '@/global/visit/draft'
import { getOpenVisit, onDestroyed } from '@/global/visit/while-open'
import { $modal } from './modal'

/**
 * Asks for a line of text in a dialog, and returns it if `isAccepted` returns something truthy for it. Until the member
 * leaves the screen, the next dialog begins with the rejected text. If a link to another screen closes the dialog while they
 * are typing, their text is kept as a draft.
 */
export async function askForText(
  message: string,
  title: English,
  isAccepted: (text: string) => unknown,
): Promise<string | undefined> {
  const visit = getOpenVisit()
  const typed = useDraft(`${title} ${location.hash}`).entered
  const { buttonIndex, input1 } = await $modal.prompt(message, title, undefined, typed)
  const text = input1.trim()
  const isConfirmed = buttonIndex === 1
  if (!isConfirmed || !text) return
  if (await isAccepted(text)) return text
  const hasLeft = getOpenVisit() !== visit
  if (hasLeft) return
  typed.text = text
  // When the screen is destroyed, the rejected text is dropped, but not what the member has typed since.
  onDestroyed(() => {
    if (typed.text === text) typed.text = ''
  })
}
