import { reactive } from 'vue'
import { send } from '@/global/request/send'

/** Settings that the site may send. Until it does, `chat_module` names no chat. */
const storage = reactive<Record<string, any>>({ chat_module: '' })

export const $coreSettings = {
  get: (key: string) => storage[key],
  set: (settings: object): void => void Object.assign(storage, settings),
  async update(): Promise<void> {
    const reply = await send('core/settings', undefined, { quiet: true })
    if (reply) $coreSettings.set(reply)
  },
}
