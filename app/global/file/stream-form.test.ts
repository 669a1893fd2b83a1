import { File } from 'node:buffer'
import { expect, it, vi } from 'vitest'
import { Capacitor } from '@capacitor/core'
import { FileTransfer, type UploadFileOptions } from '@capacitor/file-transfer'
import { Filesystem } from '@capacitor/filesystem'
import { $modal } from '@/global/dialog/modal'
import { $http2 } from '@/global/request/http2'
import { Cancelled, Refusal, Unanswered } from '@/global/request/reply'
import { cancelTransfers, transferText } from './running-transfers'
import { runTransfer } from './transfer'

const files = new Map<string, string[]>()
const write = ({ path, data }: { path: string; data: string }) => {
  files.set(path, [...(files.get(path) ?? []), atob(data)])
  return { uri: path }
}

vi.mock('@capacitor/filesystem', () => ({
  Directory: { Cache: 'CACHE' },
  Filesystem: {
    rmdir: () => Promise.reject(new Error('There is none')),
    writeFile: async (options: any) => write(options),
    appendFile: async (options: any) => void write(options),
    deleteFile: async ({ path }: any) => void files.delete(path),
  },
}))
vi.mock('@capacitor/file-transfer', () => ({ FileTransfer: { addListener: vi.fn(), uploadFile: vi.fn() } }))

const video = Uint8Array.from({ length: 2 ** 21 + 5 }, (_, i) => i % 251)

/** Serves the phone's own files. As on Android, a response begins at the requested range, but ends with the file. */
vi.stubGlobal('fetch', async (_: string, { headers }: { headers: { Range: string } }) => {
  const [first, last] = headers.Range.match(/\d+/g)!.map(Number)
  const range = { 'Content-Range': `bytes ${first}-${last}/${video.length}` }
  return new Response(video.slice(first), { status: 206, headers: range })
})
// Node parses the form that was sent, and needs its own `File` for that.
vi.stubGlobal('File', File)
vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
vi.mocked(FileTransfer.addListener).mockImplementation(async (_, listener) => {
  listeners.add(listener)
  return { remove: async () => void listeners.delete(listener) }
})
const listeners = new Set<(event: any) => void>()
/** Reports the progress of an upload, in percent, to all listeners, as the plug-in does. */
const reportProgress = (url: string, bytes: number) =>
  listeners.forEach(listener => listener({ url, bytes, contentLength: 100, lengthComputable: true }))

it('sends a form from a file that was written in pieces', async () => {
  const texts: unknown[] = []
  const stop = transferText.add(text => texts.push(text))
  let form!: FormData
  vi.mocked(FileTransfer.uploadFile).mockImplementation(async ({ url, path, headers }: UploadFileOptions) => {
    reportProgress(url, 50)
    const pieces = files.get(path)!
    expect(Math.max(...pieces.map(piece => piece.length))).toBe(2 ** 20)
    const body = Uint8Array.from(pieces.join(''), letter => letter.charCodeAt(0))
    form = await new Response(body, { headers }).formData()
    return { bytesSent: body.length, responseCode: '200', response: '{"iVideoId":7}' }
  })

  const odd = 'Grüße "an"\r\n--alle: 😀; x="y"'
  const name = 'Übung "1" #2 100%.mov'
  const path = `https://localhost/_capacitor_file_/${encodeURIComponent(name)}`
  expect(await $http2.upload('video/upload', path, { [odd]: odd, sTitle: '' }, 'video')).toEqual({ iVideoId: 7 })

  const { video: file, ...fields } = Object.fromEntries(form) as Record<string, any>
  expect(fields).toEqual({ [odd]: odd, token: '', sTitle: `${name}.mp4` })
  expect([file.name, file.type]).toEqual([`${name}.mp4`, 'video/mp4'])
  expect(Buffer.from(await file.arrayBuffer()).equals(video)).toBe(true)
  expect(texts).toEqual(['Uploading 0%, please wait ...', 'Uploading 50%, please wait ...'])
  expect(files.size).toBe(0)
  stop()
})

it.each([
  ['a refusal of the server', { data: { httpStatus: 413, body: 'Too large' } }, Refusal],
  ['a permission that is missing', { data: { code: 'OS-PLUG-FLTR-0006' } }, Refusal],
  ['a lost connection', new Error('Failed to connect to server.'), Unanswered],
])('reports %s', async (_, error, expected) => {
  vi.mocked(FileTransfer.uploadFile).mockRejectedValue(error)
  await expect($http2.upload('video/upload', '/clip.mov', {}, 'video')).rejects.toThrow(expected)
  expect(files.size).toBe(0)
})

it('does not send a form that was cancelled while it was written, but does at the next try', async () => {
  vi.mocked(FileTransfer.uploadFile)
    .mockReset()
    .mockResolvedValue({ response: '{"iVideoId":7}' } as any)
  let goOn = () => {}
  vi.spyOn(Filesystem, 'appendFile').mockImplementationOnce(() => new Promise(done => (goOn = done)))
  const upload = () => $http2.upload('video/upload', '/clip.mov', {}, 'video')
  const cancelled = upload()
  await expect.poll(() => files.size).toBe(1)
  cancelTransfers()
  await expect(cancelled).rejects.toThrow(Cancelled)
  expect(await upload()).toEqual({ iVideoId: 7 })
  goOn()
  await expect.poll(() => files.size).toBe(0)
  expect(FileTransfer.uploadFile).toHaveBeenCalledOnce()
})

it('says that a cancelled upload may still arrive, and keeps its progress away from the next one', async () => {
  const toast = vi.spyOn($modal, 'toast').mockResolvedValue()
  const texts: unknown[] = []
  const stop = transferText.add(text => texts.push(text))
  const begun: string[] = []
  vi.mocked(FileTransfer.uploadFile).mockImplementation(({ url }) => new Promise(() => begun.push(url)))
  for (const i of [1, 2]) {
    const upload = $http2.upload('video/upload', `/clip-${i}.mov`, {}, 'video')
    await expect.poll(() => begun).toHaveLength(i)
    begun.forEach((url, i) => reportProgress(url, 70 + i))
    cancelTransfers()
    await expect(upload).rejects.toThrow(Cancelled)
    expect(toast).toHaveBeenCalledTimes(i)
  }
  expect(texts.filter(text => /7\d%/.test(String(text)))).toEqual([
    'Uploading 70%, please wait ...',
    'Uploading 71%, please wait ...',
  ])

  // Nobody sees the photo of a post before the post itself is sent.
  const upload = $http2.upload('photo/upload', '/3.jpg', {}, undefined, { kind: 'load' })
  await expect.poll(() => begun).toHaveLength(3)
  cancelTransfers()
  await expect(upload).rejects.toThrow(Cancelled)
  expect(toast).toHaveBeenCalledTimes(2)
  stop()
})

it('waits for a cancelled upload when the same is sent again, and starts a new one after that was cancelled, too', async () => {
  vi.spyOn($modal, 'toast').mockResolvedValue()
  const answers: ((result: any) => void)[] = []
  vi.mocked(FileTransfer.uploadFile).mockImplementation(() => new Promise(done => answers.push(done)))
  const upload = () => $http2.upload('video/upload', '/clip.mov', {}, 'video')
  const cancel = async () => {
    const cancelled = upload()
    await expect.poll(() => answers.length).toBe(1)
    // The second upload must wait for the first one.
    await new Promise(done => setTimeout(done, 50))
    cancelTransfers()
    await expect(cancelled).rejects.toThrow(Cancelled)
  }
  await cancel()
  const second = upload()
  answers[0]!({ response: '{"iVideoId":7}' })
  expect(await second).toEqual({ iVideoId: 7 })

  answers.length = 0
  await cancel()
  await cancel()
  void upload().catch(() => {})
  await expect.poll(() => answers.length).toBe(2)
  cancelTransfers()
})

it('still waits for a cancelled upload when an earlier one of the same form fails late', async () => {
  vi.spyOn($modal, 'toast').mockResolvedValue()
  const failures: (() => void)[] = []
  vi.mocked(FileTransfer.uploadFile).mockImplementation(
    () => new Promise((_, fail) => failures.push(() => fail(new Error('Timeout')))),
  )
  const upload = () => $http2.upload('video/upload', '/stuck.mov', {}, 'video')
  // The second upload waits for the first one, and the third is new.
  for (const begun of [1, 1, 2]) {
    const cancelled = upload()
    await expect.poll(() => failures.length).toBe(begun)
    await new Promise(done => setTimeout(done, 50))
    cancelTransfers()
    await expect(cancelled).rejects.toThrow(Cancelled)
  }
  failures[0]!()
  await new Promise(done => setTimeout(done))
  const again = upload()
  await new Promise(done => setTimeout(done, 50))
  expect(failures).toHaveLength(2)
  failures[1]!()
  await expect(again).rejects.toThrow(Unanswered)
})

it('shows no percentage on an iPhone until that reports one', async () => {
  const texts: unknown[] = []
  const stop = transferText.add(text => texts.push(text))
  const platform = vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('ios')
  await runTransfer('Uploading %s%, please wait ...', async ({ show }) => show(1, 2))
  platform.mockRestore()
  stop()
  expect(texts).toEqual(['Uploading, please wait ...', 'Uploading 50%, please wait ...'])
})

it('keeps the screen on until the end, also after the member has been in another app', async () => {
  let locks = 0
  const request = async () => {
    if (document.hidden) throw new Error('It is in the background')
    locks++
    return { release: async () => void locks-- }
  }
  Object.assign(navigator, { wakeLock: { request } })
  const hidden = vi.spyOn(document, 'hidden', 'get')
  const turn = (isHidden: boolean) => {
    hidden.mockReturnValue(isHidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  const run = runTransfer('Uploading %s%, please wait ...', async () => {
    turn(true)
    // In the background the phone has dropped the lock.
    locks = 0
    turn(false)
    expect(locks).toBe(1)
    throw new Error('It has failed')
  })
  await expect(run).rejects.toThrow('It has failed')
  await expect.poll(() => locks).toBe(0)
})
