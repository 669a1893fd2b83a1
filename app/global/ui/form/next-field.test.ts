import { expect, it, vi } from 'vitest'
import { startNextKey } from './next-field'

it('leads from field to field, and sends the form only from the last one that is shown', () => {
  startNextKey()
  const isShown = (field: Element) => !field.matches('[hidden]')
  vi.spyOn(Element.prototype, 'getClientRects').mockImplementation(function (this: Element) {
    return (isShown(this) ? [{}] : []) as never
  })
  document.body.innerHTML = `<form>${['', 'hidden', '', 'hidden'].map(hides => `<input class="input" ${hides}>`).join('')}</form>`
  const [first, , last] = document.querySelectorAll('input')
  for (const field of document.querySelectorAll('input')) field.enterKeyHint = ''
  const press = (field: Element) =>
    field.dispatchEvent(new KeyboardEvent('keypress', { key: 'Enter', bubbles: true, cancelable: true }))
  expect(press(first!)).toBe(false)
  expect(document.activeElement).toBe(last)
  expect(press(last!)).toBe(true)
  expect([first, last].map(field => field!.enterKeyHint)).toEqual(['next', 'go'])
})
