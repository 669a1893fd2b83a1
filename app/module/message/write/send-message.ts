import { Cancelled } from '@/global/request/reply'
import { $http2 } from '@/global/request/http2'
import type { SendOptions } from '@/global/request/send'
import type { Attachments } from '@/module/attachment/attachments'

/** For a form that sends a message: it goes out with what is attached, or not at all. */
export const sendMessage = (api: string, attachments: Attachments): SendOptions => ({
  async via(message) {
    const attached = await attachments.prepare('attachmentData')
    // The member has read why by then.
    if (!attached) throw new Cancelled()
    return $http2.post(api, { ...message, ...attached })
  },
})
