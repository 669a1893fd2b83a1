import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import type { FileForm } from './file'
import type { Progress } from './transfer'
import { follow } from './transfer-progress'

const PIECE_BYTES = 2 ** 20
/** The site may need minutes to store a video that has arrived. */
const LONGEST_ANSWER = 10 * 60_000

const place = { path: 'uploads', directory: Directory.Cache }
/** If the app was closed during an upload, its file is still there. */
const tidied = Filesystem.rmdir({ ...place, recursive: true }).catch(() => {})

interface Sending {
  answer: Promise<string>
  show: Progress['show']
}
/** What the member has cancelled, although it was on its way, by what it sends. */
const cancelled = new Map<string, Sending>()

const warnOnCancel = (signal: AbortSignal) =>
  signal.addEventListener('abort', () => $modal.toast(t('It was already on its way, and may still arrive.')))

/**
 * Sends a form with a file that may be too large for the phone's memory. So it's written to another file piece by piece,
 * and sent from there. Once the upload has begun it can't be stopped: after the member has cancelled it, they are told
 * that it may arrive. If they send the same once more, they get the answer to the first, or it would be there twice. Who
 * cancels that, too, means a new one: the first may have come to a stop.
 */
export async function streamForm(url: string, form: FileForm, { show, signal }: Progress): Promise<string> {
  const key = JSON.stringify([url, form])
  const earlier = cancelled.get(key)
  cancelled.delete(key)
  if (earlier) {
    warnOnCancel(signal)
    earlier.show = show
    return earlier.answer
  }
  const boundary = `form-${crypto.getRandomValues(new Uint32Array(4)).join('-')}`
  const body = { ...place, path: `${place.path}/${boundary}` }
  const append = (bytes: Uint8Array) => Filesystem.appendFile({ ...body, data: toBase64(bytes) })
  await tidied
  try {
    const { uri } = await Filesystem.writeFile({ ...body, data: toBase64(writeHead(form, boundary)), recursive: true })
    for await (const piece of readPieces(form.file.path)) {
      signal.throwIfAborted()
      await append(piece)
    }
    await append(encode(`\r\n--${boundary}--\r\n`))
    signal.throwIfAborted()
    warnOnCancel(signal)
    const answer = upload(url, uri, `multipart/form-data; boundary=${boundary}`, (...sizes) => sending.show(...sizes))
    const sending: Sending = { answer, show }
    signal.addEventListener('abort', () => cancelled.set(key, sending))
    answer.catch(() => cancelled.delete(key))
    return await answer
  } finally {
    void Filesystem.deleteFile(body).catch(() => {})
  }
}

/** Everything up to the file's content. */
function writeHead({ fields, file }: FileForm, boundary: string): Uint8Array {
  const part = (name: string) => `--${boundary}\r\nContent-Disposition: form-data; name=${quote(name)}`
  const texts = fields.map(([name, value]) => `${part(name)}\r\n\r\n${value}\r\n`)
  return encode(
    `${texts.join('')}${part(file.field)}; filename=${quote(file.name)}\r\nContent-Type: ${file.type}\r\n\r\n`,
  )
}

/** A quote or a line break would end the name, so both are encoded, as browsers do it. */
const quote = (name: string) => `"${name.replace(/["\r\n]/g, encodeURIComponent)}"`

const encode = (text: string) => new TextEncoder().encode(text)

function toBase64(bytes: Uint8Array): string {
  let text = ''
  // A call takes only so many arguments.
  for (let i = 0; i < bytes.length; i += 8192) text += String.fromCharCode(...bytes.subarray(i, i + 8192))
  return btoa(text)
}

async function* readPieces(path: string): AsyncGenerator<Uint8Array> {
  // What the app has made itself is in memory already: it needn't be read in parts.
  const isInMemory = path.startsWith('blob:')
  for (let start = 0, size = 1; start < size;) {
    const headers = isInMemory ? undefined : { Range: `bytes=${start}-${start + PIECE_BYTES - 1}` }
    const reply = await fetch(path, { headers })
    const piece = new Uint8Array(await reply.arrayBuffer())
    if (!reply.ok || !piece.length) throw new Error(`${path} can't be read`)
    yield piece
    start += piece.length
    size = Number(reply.headers.get('Content-Range')?.split('/')[1] ?? start)
  }
}

async function upload(url: string, path: string, type: string, show: Progress['show']): Promise<string> {
  const { response = '' } = await follow(url, show, url =>
    FileTransfer.uploadFile({
      url,
      path,
      headers: { 'Content-Type': type },
      progress: true,
      connectTimeout: LONGEST_ANSWER,
      readTimeout: LONGEST_ANSWER,
    }),
  )
  return response
}
