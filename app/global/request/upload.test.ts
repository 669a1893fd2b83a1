import { expect, test, vi } from 'vitest'
import { useDialogs } from '../../../site/testing'
import { Controller } from '@/global/base/Controller'
import { Cancelled, HttpError } from './reply'
import { type Upload, uploadAll } from './upload'

class Album extends Controller {
  photos = ['1', 'refused', 'lost', 'cancelled', '5'].map((path): Upload & { path: string } => ({ path }))
}

test('several go one after another, one that fails holds up none, and the next run sends what is missing', async () => {
  const { alert } = useDialogs()
  vi.spyOn(console, 'warn').mockReturnValue()
  const screen = new Album()
  const sent: string[] = []
  let isGood = false
  const send = async (photo: Album['photos'][0]) => {
    expect(screen.photos.filter(({ state }) => state === 'sending')).toEqual([photo])
    sent.push(photo.path)
    await Promise.resolve()
    if (isGood) return { iPhotoId: photo.path }
    if (photo.path === 'lost') throw new HttpError(0)
    if (photo.path === 'cancelled') throw new Cancelled()
    return photo.path === 'refused' ? { error_code: 1, error_message: 'Too large' } : { iPhotoId: photo.path }
  }

  const run = uploadAll(screen, screen.photos, send)
  expect(screen.isProcessing).toBe(true)
  expect(await uploadAll(screen, screen.photos, send)).toBe(false)
  expect(await run).toBe(false)
  expect(screen.photos.map(({ state }) => state)).toEqual(['sent', 'failed', 'failed', undefined, undefined])
  expect(alert).not.toHaveBeenCalled()

  screen.photos.splice(3, 1)
  expect(await uploadAll(screen, screen.photos, send)).toBe(false)
  expect(alert.mock.calls).toEqual([['Too large']])

  isGood = true
  expect(await uploadAll(screen, screen.photos, send)).toBe(true)
  expect(screen.photos.map(({ reply }) => reply?.iPhotoId)).toEqual(['1', 'refused', 'lost', '5'])
  expect(sent.join()).toBe('1,refused,lost,cancelled,refused,lost,5,refused,lost')
  expect(screen.isProcessing).toBe(false)
})
