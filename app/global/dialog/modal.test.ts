import { actionSheetController, alertController, toastController } from '@ionic/vue'
import { afterEach, expect, it, vi } from 'vitest'
import { $modal } from './modal'
import { openSheet } from './overlay'

afterEach(() => void vi.restoreAllMocks())

it('answers what was typed while the box is still fading', async () => {
  vi.spyOn(alertController, 'create').mockResolvedValue({
    present: async () => {},
    onWillDismiss: async () => ({ role: 'button-1', data: { values: { input1: 'example.com' } } }),
    onDidDismiss: () => new Promise(() => {}),
  } as any)
  expect(await $modal.prompt('Paste a link')).toEqual({ buttonIndex: 1, input1: 'example.com' })
})

it('says the same once at a time', async () => {
  let confirm = (_answer: object) => {}
  const create = vi.spyOn(alertController, 'create').mockResolvedValue({
    present: async () => {},
    onDidDismiss: () => new Promise(done => (confirm = done)),
  } as any)
  const alerts = [$modal.alert('Lost'), $modal.alert('Lost')]
  await vi.waitFor(() => expect(create).toHaveBeenCalledOnce())
  await Promise.resolve()
  confirm({})
  await Promise.all(alerts)
  void $modal.alert('Lost')
  expect(create).toHaveBeenCalledTimes(2)
})

it('clears a toast away before a sheet comes up under it', async () => {
  const toast = { style: {}, present: vi.fn(), dismiss: vi.fn() }
  vi.spyOn(toastController, 'create').mockResolvedValue(toast as any)
  vi.spyOn(actionSheetController, 'create').mockResolvedValue({
    present: async () => {},
    onDidDismiss: async () => ({}),
  } as any)
  await $modal.toast('Saved')
  expect(toast.dismiss).not.toHaveBeenCalled()
  await openSheet([{ text: 'Edit', run: () => {} }])
  expect(toast.dismiss).toHaveBeenCalledOnce()
})
