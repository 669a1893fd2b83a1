import { reactive } from 'vue'
import { $site } from '@/settings/site'
import { send } from '@/global/request/send'

const isAsked = $site.chat === 'auto'
let isKnown = !isAsked

/** Settings that the site may send. `chat_module` names the chat that runs, or none. */
const storage = reactive<Record<string, any>>({ chat_module: isAsked ? '' : $site.chat })

export const $coreSettings = {
  get: (key: string) => storage[key],
  set: (settings: object): void => void Object.assign(storage, settings),
  async update(): Promise<void> {
    const reply = await send('core/settings', undefined, { quiet: true, isPoll: true })
    if (!reply) return
    $coreSettings.set(reply)
    isKnown = true
  },
  /** Which chat runs, also if the site has yet to say so; nothing when it can't be asked. */
  async findChat(): Promise<string | undefined> {
    if (!isKnown) await $coreSettings.update()
    return isKnown ? storage.chat_module : undefined
  },
}
