import { expect, test, vi } from 'vitest'
import { Controller } from '@/global/base/Controller'
import { $http2 } from './http2'
import { HttpError } from './reply'
import { $modal } from '@/global/dialog/modal'
import { uploadAll } from './upload'

test('several files go one after another, and one that fails holds up none', async () => {
  const alert = vi.spyOn($modal, 'alert').mockResolvedValue()
  vi.spyOn(console, 'warn').mockReturnValue()
  let running = 0
  const send = vi.spyOn($http2, 'upload').mockImplementation(async (_api, path) => {
    expect(++running).toBe(1)
    await Promise.resolve()
    running--
    if (path === 'lost') throw new HttpError(0)
    return path === 'refused' ? { error_code: 1, error_message: 'No' } : { iPhotoId: path }
  })

  const screen = new Controller()
  const run = uploadAll(screen, 'photo/upload', ['1', 'refused', 'lost', '4'], { iAlbumId: 7 })
  expect(screen.isProcessing).toBe(true)
  expect(await uploadAll(screen, 'photo/upload', ['1'])).toBeUndefined()

  expect(await run).toEqual([{ iPhotoId: '1' }, undefined, undefined, { iPhotoId: '4' }])
  expect(send.mock.calls.map(([, path]) => path)).toEqual(['1', 'refused', 'lost', '4'])
  expect(screen.isProcessing).toBe(false)
  expect(alert).not.toHaveBeenCalled()
})
