import { shallowRef } from 'vue'
import { send } from '@/global/request/send'

const storage = shallowRef<unknown[]>([])
let timer: ReturnType<typeof setTimeout> | undefined

/** Menu entries that the site may send. */
export const $coreMenu = {
  get: () => storage.value,
  set: (entries: unknown[] = []): void => void (storage.value = entries),
  async update(): Promise<void> {
    const reply = await send<unknown[]>('core/left_nav', {}, { method: 'get', cache: false, quiet: true })
    if (reply) $coreMenu.set(reply)
    clearTimeout(timer)
    timer = setTimeout($coreMenu.update, reply ? 600_000 : 30_000)
  },
}
