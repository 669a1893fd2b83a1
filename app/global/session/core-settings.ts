import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { storage } from '@/global/device/storage'
import { $http2 } from '@/global/request/http2'
import { Refusal } from '@/global/request/reply'

/** With "auto", the chat is named by the site's settings, which have to be loaded first. */
let isChatKnown = $site.chat !== 'auto'

/** The settings that the site sends. `chat_module` is the name of the site's chat, or "" if it has none. */
const settings = reactive<Record<string, any>>({ chat_module: isChatKnown ? $site.chat : '' })

/** The storage key for the last known `chat_module`. It's used while the server can't be reached. */
const LAST_CHAT = 'lastChat'

/** "vtchat" needs a server of its own, whose address is a setting of the build. */
const canRunChat = (chat: unknown) => chat !== 'vtchat' || !!$site.vtchatWSUrl

export const $coreSettings = {
  get: (key: string) => (key === 'chat_module' && !canRunChat(settings[key]) ? '' : settings[key]),
  set: (news: object): void => void Object.assign(settings, news),
  /**
   * Loads the settings. Returns false if the server couldn't be reached, but true if it refuses, because some sites
   * have no settings.
   */
  async update(): Promise<boolean> {
    try {
      $coreSettings.set(await $http2.post('core/settings', undefined, { kind: 'background' }))
      isChatKnown = true
      return true
    } catch (error) {
      return error instanceof Refusal
    }
  },
  /**
   * Returns the name of the chat, or "" if the site has none. If the server can't be reached, returns the last known chat,
   * so that a tapped message opens even on a bad connection, or undefined if there is none.
   */
  async findChat(): Promise<string | undefined> {
    const isCurrent = isChatKnown || (await $coreSettings.update())
    const lastChat = storage.get(LAST_CHAT)
    if (isCurrent) storage.set(LAST_CHAT, settings.chat_module || '')
    else if (lastChat) settings.chat_module = lastChat
    else return undefined
    return $coreSettings.get('chat_module')
  },
}
