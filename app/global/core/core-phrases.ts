import { phrases } from '@/global/language/language'
import { send } from '@/global/request/send'

/** Texts that the site has in the member's language. */
export const $corePhrases = {
  set: (more: Record<string, string>): void => void Object.assign(phrases, more),
  async update(): Promise<void> {
    const reply = await send<Record<string, string>>('core/phrases', {}, { method: 'get', quiet: true })
    if (reply) $corePhrases.set(reply)
  },
}
