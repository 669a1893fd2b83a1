import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import type { FileForm } from './file'
import type { Progress } from './transfer'
import { runWithProgress } from './transfer-progress'

const PIECE_BYTES = 2 ** 20
/** The server may need minutes to store a video that has arrived. */
const LONGEST_ANSWER = 10 * 60_000

const folder = { path: 'uploads', directory: Directory.Cache }
/** Deletes what was left behind when the app was closed during an upload. */
const cleanup = Filesystem.rmdir({ ...folder, recursive: true }).catch(() => {})

/** A form that is being uploaded. */
interface RunningUpload {
  /** The URL with the form, to recognise an upload of the same form. */
  key: string
  response: Promise<string>
  /** Its `show` is replaced when the member sends the same form again. */
  progress: Pick<Progress, 'show'>
}

/** Uploads that the member has cancelled, but that go on because they can't be stopped. */
const cancelledUploads = new Set<RunningUpload>()

/**
 * Uploads a form whose file may be too large for the phone's memory. So the form is written to a temporary file piece
 * by piece, and sent from there.
 *
 * An upload that has started can't be stopped. If the member cancels a change, they read that it may still arrive. If they
 * send the same form again, this returns the response to the first upload, so that the form doesn't arrive twice. If
 * they cancel again, the next try starts a new upload, because the first one may be stuck.
 */
export async function streamForm(url: string, form: FileForm, { show, signal }: Progress): Promise<string> {
  const key = JSON.stringify([url, form])
  const earlier = [...cancelledUploads].find(upload => upload.key === key)
  if (earlier) {
    cancelledUploads.delete(earlier)
    earlier.progress.show = show
    toastOnCancel(form, signal)
    return earlier.response
  }
  const boundary = `form-${crypto.getRandomValues(new Uint32Array(4)).join('-')}`
  const temporary = { ...folder, path: `${folder.path}/${boundary}` }
  await cleanup
  try {
    const path = await writeForm(temporary, form, boundary, signal)
    signal.throwIfAborted()
    const progress = { show }
    const response = uploadWrittenForm(url, path, boundary, (done, total) => progress.show(done, total))
    const upload: RunningUpload = { key, response, progress }
    toastOnCancel(form, signal)
    signal.addEventListener('abort', () => cancelledUploads.add(upload))
    // After a failure, the next try must send the form anew.
    response.catch(() => cancelledUploads.delete(upload))
    return await response
  } finally {
    void Filesystem.deleteFile(temporary).catch(() => {})
  }
}

/** A file that nobody will see, such as the photo of a post that isn't sent, may well arrive. */
function toastOnCancel({ isChange }: FileForm, signal: AbortSignal) {
  const text = t('It was already on its way, and may still arrive.')
  if (isChange) signal.addEventListener('abort', () => $modal.toast(text))
}

/** Writes the form to a file piece by piece, and returns the address of that file. */
async function writeForm(target: typeof folder, form: FileForm, boundary: string, signal: AbortSignal) {
  const append = (bytes: Uint8Array) => Filesystem.appendFile({ ...target, data: toBase64(bytes) })
  const start = toBase64(encodeFormStart(form, boundary))
  const { uri } = await Filesystem.writeFile({ ...target, data: start, recursive: true })
  for await (const piece of readPieces(form.file.path)) {
    signal.throwIfAborted()
    await append(piece)
  }
  await append(toBytes(`\r\n--${boundary}--\r\n`))
  return uri
}

/** Returns everything that precedes the file's content in the form. */
function encodeFormStart({ fields, file }: FileForm, boundary: string): Uint8Array {
  const getPartHead = (name: string) => `--${boundary}\r\nContent-Disposition: form-data; name=${quote(name)}`
  const texts = fields.map(([name, value]) => `${getPartHead(name)}\r\n\r\n${value}\r\n`)
  return toBytes(
    `${texts.join('')}${getPartHead(file.field)}; filename=${quote(file.name)}\r\nContent-Type: ${file.type}\r\n\r\n`,
  )
}

/** A quote or a line break would end the name, so both are encoded, as browsers do it. */
const quote = (name: string) => `"${name.replace(/["\r\n]/g, encodeURIComponent)}"`

const toBytes = (text: string) => new TextEncoder().encode(text)

function toBase64(bytes: Uint8Array): string {
  let text = ''
  // Piece by piece, because a call takes only a limited number of arguments.
  for (let i = 0; i < bytes.length; i += 8192) text += String.fromCharCode(...bytes.subarray(i, i + 8192))
  return btoa(text)
}

async function* readPieces(path: string): AsyncGenerator<Uint8Array> {
  // A file that the app has created itself is in memory already, and needn't be read in pieces.
  const isInMemory = path.startsWith('blob:')
  let start = 0
  let size = Infinity
  while (start < size) {
    const headers = isInMemory ? undefined : { Range: `bytes=${start}-${start + PIECE_BYTES - 1}` }
    const reply = await fetch(path, { headers })
    // "bytes 0-1048575/5000000". Without this header, the whole file comes.
    const total = reply.headers.get('Content-Range')?.split('/')[1]
    const piece = total ? await readPiece(reply) : new Uint8Array(await reply.arrayBuffer())
    if (!reply.ok || !piece.length) throw new Error(`${path} can't be read`)
    yield piece
    start += piece.length
    size = Number(total ?? start)
  }
}

/**
 * Reads the requested piece of a file from the beginning of a response, and drops the rest. On Android, the response goes on
 * to the end of the file, and the phone's memory couldn't hold a whole video.
 */
async function readPiece(reply: Response): Promise<Uint8Array> {
  const reader = reply.body!.getReader()
  const piece = new Uint8Array(PIECE_BYTES)
  let length = 0
  while (length < PIECE_BYTES) {
    const { value } = await reader.read()
    if (!value) break
    const chunk = value.subarray(0, PIECE_BYTES - length)
    piece.set(chunk, length)
    length += chunk.length
  }
  void reader.cancel()
  return piece.subarray(0, length)
}

/** Uploads the file that `writeForm` has written. The file has the request's whole body, so only the header is missing. */
async function uploadWrittenForm(url: string, path: string, boundary: string, show: Progress['show']): Promise<string> {
  // The mark tells the progress of this upload from that of others.
  const { response = '' } = await runWithProgress(url, show, markedUrl =>
    FileTransfer.uploadFile({
      url: markedUrl,
      path,
      headers: { 'Content-Type': `multipart/form-data; boundary=${boundary}` },
      progress: true,
      connectTimeout: LONGEST_ANSWER,
      readTimeout: LONGEST_ANSWER,
    }),
  )
  return response
}
