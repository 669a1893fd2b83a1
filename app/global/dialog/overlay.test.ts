import { actionSheetController } from '@ionic/vue'
import { expect, it, vi } from 'vitest'
import { openSheet } from './overlay'

it('shows the rows that apply, and the last destructive one apart from them', async () => {
  const create = vi.spyOn(actionSheetController, 'create').mockResolvedValue({
    present: async () => {},
    onDidDismiss: async () => ({ data: 1 }),
  } as any)
  const run = vi.fn()
  const row = { run: () => {} }
  await openSheet([
    { ...row, text: 'Delete', destructive: true },
    { ...row, text: 'Edit' },
    { ...row, text: 'Hidden', show: undefined },
    { text: 'Leave', run, destructive: true },
  ])
  const [{ buttons }] = create.mock.calls[0] as any
  expect(buttons.map(({ text }: { text: string }) => text)).toEqual(['Edit', 'Leave', 'Cancel'])
  expect(run).toHaveBeenCalled()

  await openSheet([{ ...row, text: 'Hidden', show: 0 }])
  expect(create).toHaveBeenCalledTimes(1)
})
