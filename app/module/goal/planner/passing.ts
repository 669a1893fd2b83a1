import type { Controller } from '@/global/base/controller'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import type { SendOptions } from '@/global/request/send'

/** For a request whose failure is worth a word in passing, not an alert, as long as `vm` is there. */
export const passing = (vm: Controller, text: string): SendOptions => ({
  quiet: true,
  isClosed: () => vm.closed,
  undo: () => {
    if (!vm.closed) void $modal.toast(t(text))
  },
})
