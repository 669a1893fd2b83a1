import { FileTransfer, type FileTransferError } from '@capacitor/file-transfer'
import { HttpError } from '@/global/request/reply'
import type { Progress } from '@/global/request/transfer'

/** Runs an upload or a download by the phone's plug-in, and tells how far it is. */
export async function follow<T>(show: Progress['show'], run: () => Promise<T>): Promise<T> {
  const listener = await FileTransfer.addListener('progress', ({ bytes, contentLength, lengthComputable }) => {
    if (lengthComputable && contentLength) show(bytes, contentLength)
  })
  try {
    return await run()
  } catch (error) {
    const { httpStatus = 0, body } = (error as { data?: FileTransferError }).data ?? {}
    throw new HttpError(httpStatus, body)
  } finally {
    void listener.remove()
  }
}
