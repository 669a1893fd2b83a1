import { Capacitor } from '@capacitor/core'
import { Camera, CameraErrorCode } from '@capacitor/camera'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs } from '../../../site/testing'
import * as overlay from '@/global/dialog/overlay'
import { isDeviceFile } from '@/global/visit/nested-texts'
import { askForPictures, getPicture, pickVideo } from './camera'

vi.mock('./to-jpeg', () => ({
  async toJpeg(path: string) {
    await new Promise(done => setTimeout(done, path.length))
    return `${path}.jpg`
  },
}))
vi.mock('@capacitor/camera', async load => ({
  ...(await load<object>()),
  Camera: { takePhoto: vi.fn(), chooseFromGallery: vi.fn(), pickImages: vi.fn(), getPhoto: vi.fn() },
}))

it.each([
  [{ code: CameraErrorCode.CameraPermissionDenied }, /may not use the camera/],
  [{ message: 'Missing READ_EXTERNAL_STORAGE' }, /storage permissions/],
  [{ message: 'Error loading image' }, /can not be read/],
  [{ message: 'Unable to get portable path to file' }, /can not be read/],
  [{ code: CameraErrorCode.TakePhotoFailed, message: "Couldn't take photo." }, /can not be read/],
  [{ code: CameraErrorCode.TakePhotoCancelled, message: "Couldn't take photo because the process was canceled." }, ''],
  [{ message: 'User cancelled photos app' }, ''],
])('says why there is no picture after %o, unless the member has cancelled', async (fault, text) => {
  const { alert } = mockDialogs()
  vi.mocked(Camera.takePhoto).mockRejectedValueOnce(fault)
  expect(await getPicture('CAMERA')).toBeUndefined()
  expect(alert.mock.calls.flat()).toEqual(text ? [expect.stringMatching(text)] : [])
})

it.each(['ios', 'web'])('takes as many pictures as there is room for, on %s', async platform => {
  const { alert } = mockDialogs()
  const spies = [
    vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform),
    vi.spyOn(overlay, 'openSheet').mockImplementation(async rows => void (await rows.at(-1)!.run())),
  ]
  onTestFinished(() => spies.forEach(spy => spy.mockRestore()))
  const picked = ['a', 'b', 'c'].map(webPath => ({ webPath }) as any)
  vi.mocked(Camera.chooseFromGallery).mockResolvedValue({ results: platform === 'web' ? picked : [] })
  vi.mocked(Camera.pickImages).mockResolvedValue({ photos: platform === 'web' ? [] : picked })
  expect(await askForPictures(Infinity)).toHaveLength(3)
  expect(alert).not.toHaveBeenCalled()
  expect(await askForPictures(2)).toEqual(['a.jpg', 'b.jpg'])
  expect(alert).toHaveBeenCalledOnce()
})

it('keeps the pictures that are still being converted when the member adds more', async () => {
  const sheet = vi.spyOn(overlay, 'openSheet').mockImplementation(async rows => void (await rows.at(-1)!.run()))
  onTestFinished(() => void sheet.mockRestore())
  mockDialogs()
  const pick = (webPath: string) => {
    vi.mocked(Camera.chooseFromGallery).mockResolvedValueOnce({ results: [{ webPath }] } as any)
    return askForPictures(Infinity)
  }
  const first = pick('a-large-one')
  await new Promise(done => setTimeout(done))
  expect(await Promise.all([first, pick('b')])).toEqual([['a-large-one.jpg'], ['b.jpg']])
})

it('returns a small picture only after a large one that was picked before it', async () => {
  const answered: unknown[] = []
  for (const webPath of ['a-large-one', 'b']) vi.mocked(Camera.takePhoto).mockResolvedValueOnce({ webPath } as any)
  await Promise.all(['Logo', 'Cover'].map(async field => answered.push(await getPicture('CAMERA', field))))
  expect(answered).toEqual(['a-large-one.jpg', 'b.jpg'])
})

it('returns the address of a video whatever its name is, which Android does not encode', async () => {
  const platform = vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('android')
  onTestFinished(() => void platform.mockRestore())
  const webPath = 'https://localhost/_capacitor_file_/Tea #2, 100%?.mp4'
  vi.mocked(Camera.chooseFromGallery).mockResolvedValue({ results: [{ webPath }] } as any)
  const address = (await pickVideo())!
  expect(new URL(address).href).toBe(address)
  expect(decodeURIComponent(address)).toBe(webPath)
  expect(isDeviceFile(address)).toBe(true)
})

const pickPhoto = (fieldName: string) => getPicture('PHOTOLIBRARY', fieldName)

it.each([
  ['an iPhone has read a photo', 'for another field', 'ios', pickPhoto, 'Tomás', 'a.jpg'],
  ['an iPhone has read a photo', 'to replace it', 'ios', pickPhoto, 'Ana', undefined],
  ['Android has read a video', 'to replace it', 'android', pickVideo, 'Ana', undefined],
] as const)(
  'waits until %s before the member picks another %s',
  async (_what, _why, system, pick, field, firstFile) => {
    const platform = vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(system)
    onTestFinished(() => void platform.mockRestore())
    mockDialogs()
    // The plug-in returns what it has read to its last call.
    const calls: ((file: any) => void)[] = []
    const open = () => new Promise<any>(done => calls.push(done))
    vi.mocked(Camera.getPhoto).mockImplementation(open)
    vi.mocked(Camera.chooseFromGallery).mockImplementation(open)
    const answer = (webPath: string) => calls.at(-1)!({ webPath, results: [{ webPath }] })
    const first = pick('Ana')
    await new Promise(done => setTimeout(done))
    const second = pick(field)
    await new Promise(done => setTimeout(done))
    answer('a')
    expect(await first).toBe(firstFile)
    await vi.waitFor(() => expect(calls).toHaveLength(2))
    answer('b')
    expect(await second).toMatch(/^b/)
  },
)
