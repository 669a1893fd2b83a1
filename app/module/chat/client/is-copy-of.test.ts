import { expect, it } from 'vitest'
import { escapeHTML } from '@/global/text/markup'
import { findOriginal, isCopyOf } from './is-copy-of'

const link = 'https://example.com/plan/for/beginners?week=1&day=2'

it.each([
  ['OK', 'OK'],
  ['Fish & chips', 'Fish &amp;amp; chips'],
  ['At <b>8</b>', 'At 8'],
  ['One\ntwo', 'One<br />two'],
  ['Hi 🚲 you', 'Hi ? you'],
  ['Yes?👍', 'Yes??'],
  ['Hi :D you (really)', 'Hi <img src="/1.png"> you (really)'],
  ['Hi:D', 'Hi<img src="/1.png">'],
  [':D', '<img src="/1.png">'],
  ['👍', '<img src="/1.png">'],
  ['Damn, that hill!', '****, that hill!'],
  ['Damn', '****'],
  ['F***ing hill', '****ing hill'],
  [`Look: ${link}`, `Look: <a href="${escapeHTML(link)}" target="_blank">example.com/plan/...</a>`],
  ['Eleven times '.repeat(40), 'Eleven times '.repeat(19) + 'Eleven ti...'],
  ['Eleven times '.repeat(20).trim(), 'Eleven times '.repeat(19) + 'Eleven ti...'],
  // Long enough to be cut off, but complete.
  ['Eleven times '.repeat(20) + '👍', 'Eleven times '.repeat(20) + '<img src="/1.png">'],
  ['Eleven times '.repeat(20) + 'damn', 'Eleven times '.repeat(20) + '****'],
  ['See example.com', 'See <a href="http://example.com">example.com</a>'],
])('recognises %j as %j', (text, sMessage) => {
  expect(isCopyOf({ sMessage }, { text } as never)).toBe(true)
})

it.each([
  ['Number 3', 'Number 4'],
  ['At 9', 'At <img src="/1.png">'],
  ['Hello', '<img src="/1.png">'],
  ['Great!', '<img src="/1.png">'],
  ['OK', 'See **** there'],
  ['Hello?', '****!'],
  ['👎No', '<img src="/1.png">Yes'],
  ['👍', '👎'],
  [':D', 'xD'],
  [':D', '🙂'],
  ['!!', '<img src="/1.png">'],
  ['See you', `See ${link}`],
  [`Look: ${link}`, 'Look: https://example.com/other'],
  ['See you tomorrow', 'See you'],
  ['Eleven times '.repeat(40), 'Eleven times '.repeat(19) + 'Nine times'],
])('does not confuse %j with %j', (text, sMessage) => {
  expect(isCopyOf({ sMessage }, { text } as never)).toBe(false)
})

it.each(['?', '*'])('takes %j for the message with exactly this text, and not for a later one', text => {
  const allSent = [text, '👍', 'OK'].map(text => ({ text })) as never[]
  expect(findOriginal({ sMessage: text }, allSent)).toBe(allSent[0])
})
