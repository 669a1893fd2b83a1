import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { $http2 } from '@/global/request/http2'
import { Refusal } from '@/global/request/reply'

const isAsked = $site.chat === 'auto'
let isKnown = !isAsked

/** The settings that the site sends. `chat_module` names the chat of this site, and is empty without one. */
const storage = reactive<Record<string, any>>({ chat_module: isAsked ? '' : $site.chat })

/** One chat needs a server of its own, which the build names. */
const canRun = (chat: unknown) => chat !== 'vtchat' || !!$site.vtchatWSUrl

export const $coreSettings = {
  get: (key: string) => (key === 'chat_module' && !canRun(storage[key]) ? '' : storage[key]),
  set: (settings: object): void => void Object.assign(storage, settings),
  /** Answers whether the site could be asked. One that refuses may have no settings. */
  async update(): Promise<boolean> {
    try {
      $coreSettings.set(await $http2.post('core/settings', undefined, { kind: 'poll' }))
      return (isKnown = true)
    } catch (error) {
      return error instanceof Refusal
    }
  },
  /**
   * Answers the name of the chat, and asks the site for it if need be. Answers nothing if the site can't be reached.
   */
  async findChat(): Promise<string | undefined> {
    const isAnswered = isKnown || (await $coreSettings.update())
    return isAnswered ? $coreSettings.get('chat_module') : undefined
  },
}
