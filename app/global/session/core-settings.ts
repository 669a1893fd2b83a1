import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { storage } from '@/global/device/storage'
import { $http2 } from '@/global/request/http2'
import { Refusal } from '@/global/request/reply'

const isAsked = $site.chat === 'auto'
let isKnown = !isAsked

/** The settings that the site sends. `chat_module` names the chat of this site, and is empty without one. */
const settings = reactive<Record<string, any>>({ chat_module: isAsked ? '' : $site.chat })

/** Where the device remembers the chat that the site has named last. */
const LAST_CHAT = 'lastChat'

/** One chat needs a server of its own, which the build names. */
const canRun = (chat: unknown) => chat !== 'vtchat' || !!$site.vtchatWSUrl

export const $coreSettings = {
  get: (key: string) => (key === 'chat_module' && !canRun(settings[key]) ? '' : settings[key]),
  set: (news: object): void => void Object.assign(settings, news),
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
   * Answers the name of the chat, and asks the site for it if need be. If the site can't be reached, it's the last one:
   * whoever taps a message on a bad line wants to read it. Answers nothing if there was none.
   */
  async findChat(): Promise<string | undefined> {
    if (isKnown || (await $coreSettings.update())) storage.set(LAST_CHAT, settings.chat_module || '')
    else if (storage.get(LAST_CHAT)) settings.chat_module = storage.get(LAST_CHAT)
    else return
    return $coreSettings.get('chat_module')
  },
}
