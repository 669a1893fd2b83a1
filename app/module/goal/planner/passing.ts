import type { Controller } from '@/global/base/Controller'
import { t } from '@/global/service/language'
import { $modal } from '@/global/service/modal'
import type { SendOptions } from '@/global/service/request'

/** For a request whose failure is worth a word in passing, not an alert. */
export const passing = (vm: Controller, text: string): SendOptions => ({
  quiet: true,
  undo: () => {
    if (!vm.closed) void $modal.toast(t(text))
  },
})
