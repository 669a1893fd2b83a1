import { expect, it } from 'vitest'
import { isBlank, removeTypingLeftovers } from './edited'

const player = '<iframe src="https://www.youtube.com/embed/a1B2c3D4e_-"></iframe>'
const picture = '<img class="emojioneemoji" src="/a.png">'

it.each([
  ['one&nbsp;two', 'one two'],
  ['one &nbsp;&nbsp; two', 'one two'],
  ['one  two', 'one  two'],
  ['one<b>&nbsp;</b>two', 'one two'],
  ['one<b></b><i> </i>two', 'one two'],
  ['<b>one</b><i>two</i>', '<b>one</b><i>two</i>'],
  ['<div><span></span></div>', '<div></div>'],
  ['<p>one</p><p><br></p><p>two</p>', '<p>one</p><p><br></p><p>two</p>'],
  [`<p>${picture}</p>${player}`, `<p>${picture}</p>${player}`],
  ['<a href="?a=1&amp;b=2" title="a&nbsp;b">x</a>', '<a href="?a=1&amp;b=2" title="a&nbsp;b">x</a>'],
  [
    '<table><tbody><tr><td></td><td>x</td></tr></tbody></table>',
    '<table><tbody><tr><td></td><td>x</td></tr></tbody></table>',
  ],
  ['<a name="top"></a><audio src="/a.mp3"></audio><br />', '<a name="top"></a><audio src="/a.mp3"></audio><br />'],
  ['1 &lt; 2 &amp; 3', '1 &lt; 2 &amp; 3'],
])('tidies %s', (html, tidy) => expect(removeTypingLeftovers(html)).toBe(tidy))

it.each([
  ['', true],
  ['<br>', true],
  ['<div>&nbsp;</div><b></b>', true],
  ['0', false],
  [picture, false],
  [player, false],
  ['<p><video src="/a.mp4"></video></p>', false],
])('%s is blank: %s', (html, blank) => expect(isBlank(html)).toBe(blank))
