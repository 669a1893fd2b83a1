import { reactive } from 'vue'
import { outlast } from '@/global/visit/restore-entered'
import type { SendOptions } from '@/global/request/send'
import { $globalData } from '@/global/session/global-data'

/** What is typed into a `QuickAdd`. All visits share it, so that nothing is lost or sent twice. */
export type Draft<T> = T & { isSending?: boolean }

/** It stays until the site has it, wherever the member goes, and whatever the phone does. */
export function shareDraft<T extends object>(name: string, start: T): Draft<T> {
  const known = $globalData.get<Draft<T>>(name)
  if (known) return known
  const draft = $globalData.share(name, reactive({ ...start }) as Draft<T>)
  const read = () => {
    const { isSending: _, ...held } = draft
    return JSON.stringify(held) === JSON.stringify(start) ? undefined : held
  }
  const write = (held: T) => Object.assign(draft, held)
  // It's written in a sheet, which is closed by now.
  const getWords = () => String(Object.values(draft).find(Boolean))
  outlast({ place: name, read, write, isOnItsWay: () => !!draft.isSending, getWords })
  return draft
}

/** For the request that sends a draft. `typed` names its texts, which are emptied once the site has saved them. */
export function sendDraft<T extends object>(draft: Draft<T>, typed: (keyof T)[]): SendOptions {
  const sent = { ...draft }
  return {
    on: draft,
    busy: 'isSending',
    whenDone() {
      // After a slow answer the member may be writing the next one already.
      if (draft[typed[0]!] === sent[typed[0]!]) Object.assign(draft, Object.fromEntries(typed.map(name => [name, ''])))
    },
  }
}
