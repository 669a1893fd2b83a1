import type { English } from '@/global/language/language'
import { useDraft } from '@/global/visit/draft'
import { onGone, visits } from '@/global/visit/while-open'
import { $modal } from './modal'

/**
 * Asks for a line of text, and answers it if it `serves`. Otherwise it's there again at the next try, but not once the
 * member has left the screen: they have gone on without it. What a link has interrupted is there again after it, too.
 */
export async function askForText(
  message: string,
  title: English,
  serves: (text: string) => unknown,
): Promise<string | undefined> {
  const [visit] = visits.value
  const { held } = useDraft(`${title} ${location.hash}`)
  const { buttonIndex, input1 } = await $modal.prompt(message, title, undefined, held)
  const text = input1.trim()
  if (buttonIndex !== 1 || !text) return
  if (await serves(text)) return text
  if (visits.value[0] !== visit) return
  held.text = text
  // Unless a link has interrupted the next try.
  onGone(() => {
    if (held.text === text) held.text = ''
  })
}
