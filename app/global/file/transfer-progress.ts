import { FileTransfer, type FileTransferError } from '@capacitor/file-transfer'
import { HttpError, parse } from '@/global/request/reply'
import type { Progress } from './transfer'

let count = 0

/**
 * Runs an upload or a download by the phone's plug-in, and tells how far it is. The plug-in can't stop one, and tells
 * all listeners of all of them. So `run` gets the address with a mark at its end, which isn't sent along.
 */
export async function follow<T>(url: string, show: Progress['show'], run: (url: string) => Promise<T>): Promise<T> {
  const mark = `#${++count}`
  const listener = await FileTransfer.addListener('progress', event => {
    if (event.url.endsWith(mark) && event.lengthComputable && event.contentLength)
      show(event.bytes, event.contentLength)
  })
  try {
    return await run(url.split('#')[0] + mark)
  } catch (error) {
    const { httpStatus = 0, body = '' } = (error as { data?: FileTransferError }).data ?? {}
    throw new HttpError(httpStatus, parse(body))
  } finally {
    void listener.remove()
  }
}
