import type { BaseController } from '@/global/base/base-controller'
import { type English, t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import type { SendOptions } from '@/global/request/send'

/** For a request whose failure shows as a short message, not as an alert, and only while `vm` is open. */
export const toastFailure = (vm: BaseController, text: English): SendOptions => ({
  quiet: true,
  isClosed: () => vm.closed,
  undo: () => {
    if (!vm.closed) void $modal.toast(t(text))
  },
})
