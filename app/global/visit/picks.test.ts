import { expect, it, onTestFinished, vi } from 'vitest'
import { $modal } from '@/global/dialog/modal'
import { Cancelled } from '@/global/request/reply'
import {
  confirmNewPick,
  isPhotoExpected,
  isPhotoPending,
  trackPickedPhoto,
  waitForExpectedPhotos,
  waitForPickedPhotos,
} from './picks'

it('sends nothing without a slow photo, unless the member wants that, because the gallery may never answer', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const confirm = vi.spyOn($modal, 'confirm').mockResolvedValue(2)
  const waitAMinute = async () => {
    const outcome = waitForPickedPhotos().catch(error => error)
    await vi.advanceTimersByTimeAsync(59_000)
    expect(confirm).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1001)
    expect(confirm).toHaveBeenCalledOnce()
    confirm.mockClear()
    return outcome
  }
  const photo = trackPickedPhoto(new Promise(() => {}))
  for (let i = 0; i < 2; i++) expect(await waitAMinute()).toBeInstanceOf(Cancelled)
  confirm.mockResolvedValue(1)
  expect(await waitAMinute()).toBe(false)
  expect(await photo).toBeUndefined()
  expect(await waitForPickedPhotos()).toBe(true)

  // After a minute, the texts of other forms no longer wait. But the photo's own form still does.
  void trackPickedPhoto(new Promise(() => {}))
  void waitForExpectedPhotos()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([isPhotoExpected(), isPhotoPending()]).toEqual([false, true])
  expect(await waitAMinute()).toBe(false)
})

it('lets the member pick again for a field whose last photo is still being read', async () => {
  const ask = vi.spyOn($modal, 'ask').mockResolvedValue(false)
  const photo = trackPickedPhoto(new Promise(() => {}), 'Logo')
  expect([await confirmNewPick('Cover'), ask.mock.calls.length]).toEqual([true, 0])
  const { hash } = location
  location.hash = '#/another/form'
  // Nor does that form wait for the photo.
  expect([await confirmNewPick('Logo'), ask.mock.calls.length, await waitForPickedPhotos()]).toEqual([true, 0, true])
  location.hash = hash
  expect([await confirmNewPick('Logo'), isPhotoPending('Logo')]).toEqual([false, true])
  ask.mockResolvedValue(true)
  expect([await confirmNewPick('Logo'), isPhotoPending('Logo')]).toEqual([true, false])
  expect(await photo).toBeUndefined()
})
