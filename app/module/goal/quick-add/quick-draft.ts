import type { SendOptions } from '@/global/request/send'
import { $globalData } from '@/global/session/global-data'

/** What is typed in a quick box. Every visit finds the same, and nobody sends it twice. */
export type Draft<T> = T & { isSending?: boolean }

/** It stays until the site has it, wherever the member goes. */
export const shareDraft = <T extends object>(name: string, start: T): Draft<T> => $globalData.share(name, start)

/** For the request that sends a draft. `typed` are its texts: they go once the site has them. */
export function sendDraft<T extends object>(draft: Draft<T>, typed: (keyof T)[]): SendOptions {
  const sent = { ...draft }
  return {
    on: draft,
    busy: 'isSending',
    whenDone() {
      // A slow answer leaves the next one alone, which may be half written by then.
      if (draft[typed[0]!] === sent[typed[0]!]) Object.assign(draft, Object.fromEntries(typed.map(name => [name, ''])))
    },
  }
}
