import { expect, it, vi } from 'vitest'
import { storage } from './storage'

it('holds for the run what the device refuses to keep, and leaves no older value for the next one', () => {
  storage.setRecord('viewer', { iUserId: 1 })
  const refusal = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  storage.setRecord('viewer', { iUserId: 2 })
  expect(storage.getRecord('viewer')).toEqual({ iUserId: 2 })
  expect(localStorage.getItem('viewer')).toBeNull()

  refusal.mockRestore()
  storage.set('viewer', '{}')
  expect(storage.getRecord('viewer')).toEqual({})
  storage.remove('viewer')
  expect(storage.get('viewer')).toBeNull()
})
