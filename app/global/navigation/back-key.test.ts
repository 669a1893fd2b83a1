import { expect, it, vi } from 'vitest'
import { listenToBackKey } from './back-key'

it('closes nothing if Escape only ends a word that is being composed', () => {
  listenToBackKey(() => {})
  const closeMenu = vi.fn()
  document.addEventListener('keydown', closeMenu)
  const press = (composition: KeyboardEventInit) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, ...composition }))
  press({ isComposing: true })
  press({ keyCode: 229 })
  expect(closeMenu).not.toHaveBeenCalled()
  press({})
  expect(closeMenu).toHaveBeenCalledOnce()
})
