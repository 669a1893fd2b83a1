import { expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../site/testing'
import { BaseController } from '@/global/base/base-controller'
import type { Reply } from './reply'

it('tells of a refused and of a lost request, and forgets a closed screen', async () => {
  const site = useSite()
  const { alert, toast, ask } = useDialogs()
  const vm = new BaseController()
  const undo = vi.fn()
  const api = 'notification/update'

  site.next(api, 'refuse')
  expect(await vm.send(api, {}, { undo })).toBeUndefined()
  expect(alert).toHaveBeenLastCalledWith('The site refused this.')
  site.next(api, { reply: { error_code: 1 } })
  await vm.send(api, {}, { undo })
  site.next(api, 'lose')
  await vm.send(api, {}, { undo })
  expect(alert.mock.calls.slice(1)).toEqual(Array(2).fill(['This could not be sent. Please try again.']))
  expect(undo).toHaveBeenCalledTimes(3)
  expect(vm.isProcessing).toBe(false)

  site.next(api, { reply: { error_code: '0', message: 'Done.' } })
  const options = { toast: ({ message }: Reply) => message || 'It is saved.' }
  expect(await vm.send(api, {}, options)).toMatchObject({ message: 'Done.' })
  await vm.send(api, {}, options)
  expect(toast.mock.calls).toEqual([['Done.'], ['It is saved.']])

  const asked = site.asked(api).length
  ask.mockResolvedValueOnce(false)
  expect(await vm.send(api, {}, { ask: 'Sure?' })).toBeUndefined()
  expect(site.asked(api)).toHaveLength(asked)

  // The app can't go on without the token of a new session.
  for (const reply of [{}, [], true, { token: '' }, { error_code: 0, message: 'OK' }]) {
    site.next(api, { reply })
    expect(await vm.send(api, {}, { needs: 'token' })).toBeUndefined()
  }
  site.next(api, { reply: { token: 'new' } })
  expect(await vm.send(api, {}, { needs: 'token' })).toEqual({ token: 'new' })
  alert.mockClear()

  site.next(api, 'refuse')
  const late = vm.send(api)
  vm.closed = true
  expect(await late).toBeUndefined()
  expect(alert).not.toHaveBeenCalled()
  expect(toast).toHaveBeenLastCalledWith('Not done: The site refused this.')
  toast.mockClear()

  // Reading past the kept replies is no change: who has left needs not know.
  vm.closed = false
  site.next(api, 'refuse')
  const load = vm.send(api, {}, { method: 'get', cache: false })
  vm.closed = true
  expect(await load).toBeUndefined()
  expect(toast).not.toHaveBeenCalled()
})

it('asks the site once for the same, in the order of the taps, also when the screen has closed since the question', async () => {
  const site = useSite()
  const { ask } = useDialogs()
  const vm = new BaseController()
  ask.mockImplementationOnce(async () => (vm.closed = true))
  site.next('friend/confirm', 'slow')
  const taps = [vm.send('friend/confirm', {}, { ask: 'Sure?' }), vm.send('friend/confirm'), vm.send('friend/deny')]
  expect(vm.isProcessing).toBe(true)
  await Promise.all(taps)
  expect(vm.isProcessing).toBe(false)
  expect(site.calls.map(({ api }) => api)).toEqual(['friend/confirm', 'friend/deny'])
})
