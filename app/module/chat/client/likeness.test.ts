import { expect, it } from 'vitest'
import { escapeHTML } from '@/global/text/markup'
import { compare } from './likeness'

const toTyped = (markup: string) => markup.replace('<img src="/grin.png">', 'xD')
const link = 'https://example.com/plan/for/beginners?week=1&day=2'

it.each([
  ['OK', 'OK'],
  ['Fish & chips', 'Fish &amp;amp; chips'],
  ['At <b>8</b>', 'At 8'],
  ['One\ntwo', 'One<br />two'],
  ['Hi 🚲 you', 'Hi ? you'],
  ['Hi :D you (really)', 'Hi <img src="/1.png"> you (really)'],
  ['Hi:D', 'Hi<img src="/1.png">'],
  [':D', '<img src="/1.png">'],
  ['👍', '<img src="/1.png">'],
  ['xD', '<img src="/grin.png">'],
  ['Damn, that hill!', '****, that hill!'],
  ['Damn', '****'],
  ['F***ing hill', '****ing hill'],
  [`Look: ${link}`, `Look: <a href="${escapeHTML(link)}" target="_blank">example.com/plan/...</a>`],
  [`Look: ${link}.`, 'Look: https://exa.mp/x7.'],
  ['Eleven times '.repeat(40), 'Eleven times '.repeat(19) + 'Eleven ti...'],
  ['See example.com', 'See <a href="http://example.com">example.com</a>'],
])('knows %j again in %j', (text, sMessage) => {
  expect(compare({ text } as never, { sMessage }, toTyped)).toBeLessThan(Infinity)
})

it('takes a picture for the signs of which servers make one', () => {
  const [typed, drawn] = [':D', '👍'].map(text =>
    compare({ text } as never, { sMessage: '<img src="/1.png">' }, toTyped),
  )
  expect(typed).toBeLessThan(drawn!)
})

it.each([
  ['Number 3', 'Number 4'],
  ['At 9', 'At <img src="/1.png">'],
  ['Hello', '<img src="/1.png">'],
  ['Great!', '<img src="/1.png">'],
  ['OK', 'See **** there'],
  ['👍', '👎'],
  [':D', 'xD'],
  ['See you', `See ${link}`],
  ['See you tomorrow', 'See you'],
  ['Eleven times '.repeat(40), 'Eleven times '.repeat(19) + 'Nine times'],
])('takes %j for something else than %j', (text, sMessage) => {
  expect(compare({ text } as never, { sMessage }, toTyped)).toBe(Infinity)
})
