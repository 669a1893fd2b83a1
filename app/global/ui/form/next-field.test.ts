import { beforeAll, expect, it, vi } from 'vitest'
import { listenToEnterKey } from './next-field'

beforeAll(() => {
  listenToEnterKey()
  vi.spyOn(Element.prototype, 'getClientRects').mockImplementation(function (this: Element) {
    return (this.matches('[hidden]') ? [] : [{}]) as never
  })
})

const press = (field: Element) =>
  field.dispatchEvent(new KeyboardEvent('keypress', { key: 'Enter', bubbles: true, cancelable: true }))

it('leads from field to field, and sends the form only from the last one that is shown', () => {
  document.body.innerHTML = `<form>${['', 'hidden', '', 'hidden'].map(hides => `<input class="input" ${hides}>`).join('')}</form>`
  const [first, , last] = document.querySelectorAll('input')
  expect(press(first!)).toBe(false)
  expect(document.activeElement).toBe(last)
  expect(press(last!)).toBe(true)
  expect([first, last].map(field => field!.getAttribute('enterkeyhint'))).toEqual(['next', 'go'])
})

it('leads on from a title that wraps, but begins a new line in a text', () => {
  const send = vi.fn()
  document.body.innerHTML = `<form><textarea class="input" enterkeyhint="next"></textarea><textarea class="input"></textarea></form>`
  const [title, text] = document.querySelectorAll('textarea')
  document.querySelector('form')!.onsubmit = send
  expect([press(title!), document.activeElement, press(text!)]).toEqual([false, text, true])
  text!.remove()
  expect([press(title!), send.mock.calls.length]).toEqual([false, 1])
})

it('sends the form neither from a tick box, nor from a text box with a tick box or photos below it', () => {
  document.body.innerHTML =
    '<form><div data-field="a"><input class="input"></div><div data-field="b"><input type="checkbox"></div></form>'
  const [text, tick] = document.querySelectorAll('input')
  expect([press(text!), document.activeElement, press(tick!)]).toEqual([false, tick, false])
})
