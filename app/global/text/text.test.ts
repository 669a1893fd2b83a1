import { expect, it } from 'vitest'
import { removeAccents } from './accents'
import { unixFormat } from './dates'
import {
  cutText,
  escapeHTML,
  plainLines,
  plainText,
  prepareUrl,
  ensureMarkup,
  toTypedText,
  stripTags,
  unescapeHTML,
} from './markup'
import { isEmail, isEmpty, isUrl } from './validator'
import { isVimeoVideoUrl, isYoutubeVideoUrl } from './video-url'

it.each([
  [isEmail, 'ann.lee@mail.example.org', true],
  [isEmail, '"ann lee"@example.org', true],
  [isEmail, 'ann@[10.0.0.1]', true],
  [isEmail, 'ann@example', false],
  [isEmail, 'ann..lee@example.org', false],
  [isEmail, 'ann@example.org ', false],
  [isEmail, 'ann@example.org, ben@example.org', false],
  [isYoutubeVideoUrl, 'www.youtube.com/watch?list=5&v=a1B2c3D4e_-&t=3', true],
  [isVimeoVideoUrl, 'see //vimeo.com/12345/more', true],
  [isUrl, 'see HTTPS://example.org', true],
  [isUrl, 'www.example.org', false],
  [isUrl, 'http:// ', false],
  [isEmpty, '   ', true],
  [isEmpty, undefined, true],
  [isEmpty, ' 0', false],
] as [(text?: string) => boolean, string, boolean][])('%o of "%s" is %s', (check, text, result) => {
  expect(check(text)).toBe(result)
})

it.each([
  ['Tom &amp; <b>Jerry</b>', 'Tom & Jerry'],
  ['<p>One</p>\n<p>two<br/>three</p>', 'One two three'],
  ['&lt;img src=x onerror=alert(1)&gt; &#39;&#x1F600;', "<img src=x onerror=alert(1)> '😀"],
  ['&lt;/textarea&gt;<script>alert(1)</script>&unknown; 5 &', '</textarea>&unknown; 5 &'],
  ['R&amp;D: https://a.example/?id=1&section=2', 'R&D: https://a.example/?id=1&section=2'],
  [null, ''],
  [12, '12'],
  [false, ''],
  [{ toString: 1 }, ''],
])('reads %s as text', (html, text) => {
  expect(plainText(html)).toBe(text)
})

it('keeps the line breaks of a message', () => {
  expect(plainLines('One<br />\ntwo\nthree<p>four</p>\n\n<p>five<br><br>six</p>')).toBe(
    'One\ntwo\nthreefour\nfive\n\nsix',
  )
})

it.each([
  ['<p>One</p><p>two <a href="#">three</a></p>', '<p>One</p><p>two <a href="#">three</a></p>'],
  ['One\r\n2 <3 &amp; <b>', 'One<br>2 &lt;3 &amp; &lt;b&gt;'],
  [null, ''],
])('takes %j for markup or for what was typed', (text, html) => {
  expect(ensureMarkup(text)).toBe(html)
})

it.each([
  ['Tea &amp; cake &lt;3<br />\r\nat five<br>or <b>', 'Tea & cake <3\nat five\nor <b>'],
  ['<p>Tea &amp;<br />cake</p>', '<p>Tea &amp;<br />cake</p>'],
  [false, ''],
])('gives back what was typed of %j, and markup as it is', (html, text) => {
  expect(toTypedText(html)).toBe(text)
})

it.each(['<', '<br ', '<!--', '<script ', '<b>', '&amp;', '\u0301'])('is not held up by a megabyte of %s', sign => {
  const text = 'Hi ' + sign.repeat(1_000_000 / sign.length)
  for (const read of [plainText, unescapeHTML, stripTags, toTypedText]) expect(read(text)).toMatch(/^Hi/)
  expect(cutText(text, 100).length).toBeLessThan(2100)
})

it('gives back what it escaped', () => {
  const text = 'a < b && "c"\u00a0> &amp; </textarea>\r\n'
  expect(escapeHTML('<b>"&')).toBe('&lt;b&gt;"&amp;')
  expect(unescapeHTML(escapeHTML(text))).toBe(text)
})

it.each([
  ['12345', 5, '12345'],
  ['123456', 5, '12345...'],
  ['👩‍👩‍👧é👍🏽!', 3, '👩‍👩‍👧é👍🏽...'],
  ['one two three', 9, 'one two...'],
  ['one two three', 7, 'one two...'],
])('cuts %s behind %i characters', (text, limit, short) => {
  expect(cutText(text, limit)).toBe(short)
})

it.each([
  ['Tomás Đặng', 'tomas dang'],
  ['Łukasz Sørensen', 'lukasz sorensen'],
  ['Straße', 'STRASSE'],
  ['O’Connor', "o'connor"],
])('finds %s by "%s"', (name, typed) =>
  expect(removeAccents(name).toLowerCase()).toBe(removeAccents(typed).toLowerCase()),
)

it('completes an address that has no scheme', () => {
  expect(['example.org', 'ftp://example.org', ''].map(prepareUrl)).toEqual([
    'http://example.org',
    'ftp://example.org',
    'http://',
  ])
})

it('writes the times of the site', () => {
  const noon = new Date(2026, 2, 4, 12).getTime() / 1000
  expect([unixFormat(noon), unixFormat(String(noon), 'MMM YYYY'), unixFormat('soon'), unixFormat('0')]).toEqual([
    'Mar 4, 2026',
    'Mar 2026',
    '',
    '',
  ])
})
