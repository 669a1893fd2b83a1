import { expect, it, vi } from 'vitest'
import { storage } from './storage'

it('keeps what the device can not store until the app ends, and the older value for the next start', () => {
  storage.setRecord('viewer', { iUserId: 1 })
  const refusal = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  storage.setRecord('viewer', { iUserId: 2 })
  expect(storage.getRecord('viewer')).toEqual({ iUserId: 2 })
  expect(localStorage.getItem('viewer')).toBe('{"iUserId":1}')

  refusal.mockRestore()
  storage.set('viewer', '{}')
  expect(storage.getRecord('viewer')).toEqual({})
  storage.remove('viewer')
  expect(storage.get('viewer')).toBeNull()
})
