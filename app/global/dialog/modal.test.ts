import { actionSheetController, alertController, toastController } from '@ionic/vue'
import { afterEach, expect, it, onTestFinished, vi } from 'vitest'
import { visits } from '@/global/visit/while-open'
import { askForText } from './ask-for-text'
import { $modal } from './modal'
import { openSheet } from './overlay'
import { closeOverlays } from './show-overlay'

afterEach(() => void vi.restoreAllMocks())

/**
 * Replaces Ionic's overlays with fakes that render nothing, and never finish fading out. `tap` taps a button of the overlay
 * that was opened last.
 */
function useFakeOverlays(controller: { create: (options: any) => Promise<any> }) {
  const never = () => new Promise(() => {})
  const create = vi.spyOn(controller, 'create')
  create.mockResolvedValue({
    present: never,
    dismiss: never,
    onWillDismiss: never,
    onDidDismiss: never,
    remove: () => {},
  })
  const getButtons = (): any[] => create.mock.lastCall![0].buttons
  return {
    create,
    getTexts: () => getButtons().map(({ text }) => text),
    tap: (text: string) =>
      getButtons()
        .find(button => button.text === text)
        .handler(),
  }
}

it('fills in a text again that was rejected or that a link has interrupted, on the same screen, until it is accepted', async () => {
  const { create, tap } = useFakeOverlays(alertController)
  const { hash } = location
  const moveTo = (address: string) => history.replaceState(null, '', address)
  onTestFinished(() => moveTo(hash || '#'))
  const open = (isAccepted = true) => {
    const link = askForText('Paste a link', 'Attach Link', () => isAccepted)
    const [{ value, attributes }] = create.mock.lastCall![0].inputs
    return { link, value, type: (value: string) => attributes.onInput({ target: { value } }) }
  }
  const first = open()
  first.type('example')
  closeOverlays()
  expect(await first.link).toBeUndefined()
  moveTo('#/other')
  expect(open().value).toBe('')
  closeOverlays()
  moveTo(hash || '#')

  for (const [before, button, isAccepted, answer] of [
    ['example', 'OK', false, undefined],
    ['example.com', 'OK', true, 'example.com'],
    ['', 'Cancel', true, undefined],
    ['', 'Cancel', true, undefined],
  ] as const) {
    const { link, value, type } = open(isAccepted)
    expect(value).toBe(before)
    type('example.com')
    // The answer comes while the dialog is still fading out.
    tap(button)
    expect(await link).toBe(answer)
  }

  const last = open(false)
  last.type('wrong')
  tap('OK')
  await last.link
  const leave = () => {
    visits.value = [visits.value[0]! + 1]
    closeOverlays()
  }
  open().type('example')
  leave()
  const { value, link, type } = open(false)
  expect(value).toBe('example')
  type('wrong')
  tap('OK')
  await link
  leave()
  expect(open().value).toBe('')
  closeOverlays()
})

it('closes questions when another screen opens, but no messages', async () => {
  useFakeOverlays(alertController)
  const answer = vi.fn()
  void $modal.alert('The site refused this.').then(answer)
  void $modal.ask('Sure?').then(answer)
  closeOverlays()
  await expect.poll(() => answer.mock.calls).toEqual([[false]])
})

it('shows an alert only once while one with the same text is open', async () => {
  const { create, tap } = useFakeOverlays(alertController)
  const alerts = [$modal.alert('Lost'), $modal.alert('Lost')]
  tap('OK')
  await Promise.all(alerts)
  expect(create).toHaveBeenCalledTimes(1)
  void $modal.alert('Lost')
  expect(create).toHaveBeenCalledTimes(2)
})

it('shows the rows that apply, the last destructive one apart from them, and runs the chosen one', async () => {
  const { create, getTexts, tap } = useFakeOverlays(actionSheetController)
  const row = { run: () => {} }
  const run = vi.fn()
  const sheet = openSheet([
    { ...row, text: 'Delete', destructive: true },
    { ...row, text: 'Edit' },
    { ...row, text: 'Hidden', show: undefined },
    { text: 'Leave', run, destructive: true },
  ])
  tap('Leave')
  tap('Leave')
  await sheet
  expect(getTexts()).toEqual(['Edit', 'Leave', 'Cancel'])
  expect(run).toHaveBeenCalledTimes(1)

  await openSheet([{ ...row, text: 'Hidden', show: 0 }])
  expect(create).toHaveBeenCalledTimes(1)
})

it('hides a toast before a sheet opens under it', async () => {
  const toast = { style: {}, present: vi.fn(), dismiss: vi.fn(), onDidDismiss: async () => {} }
  vi.spyOn(toastController, 'create').mockResolvedValue(toast as any)
  useFakeOverlays(actionSheetController)
  await $modal.toast('Saved')
  expect(toast.dismiss).not.toHaveBeenCalled()
  void openSheet([{ text: 'Edit', run: () => {} }])
  expect(toast.dismiss).toHaveBeenCalledOnce()
})
