import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../site/testing'
import { Controller } from '@/global/base/Controller'

it('tells of a refused and of a lost request, drops a second tap and forgets a closed screen', async () => {
  const site = useSite()
  const { alert, toast, ask } = useDialogs()
  const vm = new Controller()
  const undo = vi.fn()
  const api = 'notification/update'

  site.next(api, 'refuse')
  expect(await vm.send(api, {}, { undo })).toBeUndefined()
  expect(alert).toHaveBeenLastCalledWith('The site refused this.')
  site.next(api, { reply: { error_code: 1 } })
  await vm.send(api, {}, { undo })
  site.next(api, 'lose')
  await vm.send(api, {}, { undo })
  expect(alert.mock.calls.slice(1)).toEqual([['Can not load data from server'], ['Can not load data from server']])
  expect(undo).toHaveBeenCalledTimes(3)
  expect(vm.isProcessing).toBe(false)

  site.next(api, { reply: { error_code: '0', message: 'Done.' } })
  expect(await vm.send(api, {}, { doneText: 'It is saved.' })).toMatchObject({ message: 'Done.' })
  await vm.send(api, {}, { doneText: 'It is saved.' })
  expect(toast.mock.calls).toEqual([['Done.'], ['It is saved.']])

  let asked = site.asked(api).length
  ask.mockResolvedValueOnce(false)
  expect(await vm.send(api, {}, { ask: 'Sure?' })).toBeUndefined()
  expect(site.asked(api)).toHaveLength(asked)

  // Nothing isn't done, unless the site says no more of it.
  for (const reply of [null, false, 'OK']) {
    site.next(api, { reply })
    expect(await vm.send(api, {}, { undo })).toBeUndefined()
    site.next(api, { reply })
    expect(await vm.send(api, {}, { isSilent: true })).toBeDefined()
  }
  expect(undo).toHaveBeenCalledTimes(6)
  alert.mockClear()

  asked = site.asked(api).length
  site.next(api, 'slow')
  const slow = vm.send(api)
  expect(vm.isProcessing).toBe(true)
  expect(await vm.send(api)).toBeUndefined()
  expect(site.asked(api)).toHaveLength(asked + 1)
  vm.closed = true
  expect(await slow).toBeUndefined()
  expect(alert).not.toHaveBeenCalled()
})
