import { FileTransfer, type FileTransferError } from '@capacitor/file-transfer'
import { t } from '@/global/language/language'
import { HttpError, tryParseJson, Refusal } from '@/global/request/reply'
import type { Progress } from './transfer'

const DENIED = 'OS-PLUG-FLTR-0006'
let count = 0

/**
 * Runs an upload or a download with the phone's plug-in, and reports its progress. The plug-in reports the progress of all
 * transfers with their URLs, and even that of cancelled ones, because it can't stop them. To tell two transfers of the same
 * URL apart, `run` gets it with a number after a "#", which isn't sent.
 */
export async function runWithProgress<T>(
  url: string,
  show: Progress['show'],
  run: (markedUrl: string) => Promise<T>,
): Promise<T> {
  const mark = `#${++count}`
  const listener = await FileTransfer.addListener('progress', event => {
    if (event.url.endsWith(mark) && event.lengthComputable && event.contentLength)
      show(event.bytes, event.contentLength)
  })
  try {
    return await run(url.split('#')[0] + mark)
  } catch (error) {
    const { code, httpStatus = 0, body = '' } = (error as { data?: FileTransferError }).data ?? {}
    // Up to Android 10 the plug-in needs the member's permission.
    if (code === DENIED) throw new Refusal(t('The application does not have sufficient storage permissions.'))
    throw new HttpError(httpStatus, tryParseJson(body))
  } finally {
    void listener.remove()
  }
}
