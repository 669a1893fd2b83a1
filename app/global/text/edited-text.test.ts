import { expect, it } from 'vitest'
import { EditedText } from './edited-text'

function open(html: string) {
  const box = document.body.appendChild(document.createElement('div'))
  const text = new EditedText(box)
  text.fillBox(html)
  return { box, text }
}

const player = "<iframe width=560 src='//www.youtube.com/embed/a1B2c3D4e_-' allowfullscreen></iframe>"
const map = '<iframe src="https://www.google.com/maps/embed?pb=5" style="border:0"></iframe>'

it.each([
  ['<video controls width="320"><source src="/a.mp4" type="video/mp4">No video</video>', 'Video'],
  ['<AUDIO src="/a.mp3" controls></AUDIO>', 'Sound'],
  [player, 'Video'],
  [map, 'Map'],
  ['<iframe src="https://games.example.org/play"></iframe>', 'games.example.org'],
  ['<object data="/a.swf"><param name="x" value="1"><embed src="/a.swf"></object>', 'Other content'],
  ['<!-- pagebreak -->', 'Page break'],
  ['<svg viewBox="0 0 1 1"><script>alert(1)</script><path d="M0 0"/></svg>', 'Other content'],
  ['<math><mtext><style><img src=x onerror=alert(1)></style></mtext></math>', 'Other content'],
  ['<form action="//x.org"><button>Go</button><input name=a></form>', 'Other contentOther content'],
  ['<b data-kept="1-0" contenteditable="true" style="position: fixed">b</b>', 'b'],
  ['<template><img src=x onerror=alert(1)></template>', ''],
  ['<!-- note: <b> -->', ''],
  ['<script>window.hit = "<p>"</script>', ''],
  ['<style>* { display: none }</style>', ''],
  ['<p style="color:red" CLASS=lead id=top onclick=alert(1)>One &amp;&nbsp;two&hellip;</p>', 'One &\u00a0two…'],
  ['<font color="#ff0000">red</font><section data-x=\'1\'>part</section>', 'redpart'],
  ['<a name="here"></a><a href="javascript:alert(1)">x</a><a ng-url="#/app/user/5" href-dir>Ana</a>', 'xAna'],
  ['<img src="/a.png" width="300" style="float: right" onerror="alert(1)"/>', ''],
  ['<constructor>x</constructor>', 'x'],
  ['<table border=1><tr><td width="50%">a<td>b<tr><td>c</table><ul><li>d<li>e</ul><p>f', 'abcdef'],
  ['<pre>\r\nline&#39;s\r\n</pre>\r\n', "line's\n\n"],
])('keeps %s as it came, and shows %j', (html, shown) => {
  const { box, text } = open(`<div class='text'>${html}<p>Hello</p></div>`)
  expect(box.textContent).toBe(shown + 'Hello')
  const live = [...box.querySelectorAll('*')].flatMap(({ attributes }) => [...attributes].map(({ name }) => name))
  expect(live.filter(name => !/^(?:data-kept|contenteditable|src|href|alt)$/.test(name))).toEqual([])
  expect(box.querySelector('script, style, iframe, object, embed, video, audio, svg')).toBeNull()
  expect(box.innerHTML).not.toMatch(/javascript:|alert/)

  expect(text.getEditedSource()).toBe(`<div class='text'>${html}<p>Hello</p></div>`)
  const hello = box.querySelector('div > p:last-child')!.firstChild as Text
  hello.data = 'Hello <you>'
  expect(text.getEditedSource()).toBe(`<div class='text'>${html}<p>Hello &lt;you&gt;</p></div>`)
})

it('writes repaired markup only where the text has changed', () => {
  const html = '<p>one <b><i>two</b></i></p><hr /><p>three <s>four</s></s><br /></p>'
  const { box, text } = open(html)
  const one = box.querySelector('p')!.firstChild as Text
  one.data = 'zero '
  expect(text.getEditedSource()).toBe('<p>zero <b><i>two</i></b></p><hr /><p>three <s>four</s></s><br /></p>')
  one.data = 'one '
  expect(text.getEditedSource()).toBe(html)
})

it('copes with the elements that browsers copy and leave behind while somebody types', () => {
  const { box, text } = open('<p class="a">One</p><p class="b">two</p><video src="/a.mp4"></video>')
  const [one, two] = box.querySelectorAll('p')
  // Enter copies the paragraph with its attributes. When two are joined, the browser adds their style.
  const copy = one!.cloneNode(false) as Element
  copy.innerHTML = '<span style="color: var(--text)">two</span>'
  two!.replaceWith(copy)
  box.lastElementChild!.remove()
  expect(text.getEditedSource()).toBe('<p class="a">One</p><p class="a">two</p>')
  box.innerHTML = '<p data-kept="x"><br></p>'
  expect(text.getEditedSource()).toBe('')
})

it('pastes what was cut out of the text as it was, and only words, links and pictures of other pages', () => {
  const { box, text } = open('<p class="a"><a href="/blog/3" rel="x">x</a><iframe src="//x.org"></iframe></p>')
  const cut = box.innerHTML
  box.innerHTML =
    text.cleanPasted(cut) + text.cleanPasted('<b class="c" style="color: red">b</b><span data-kept="9-9">c</span>')
  expect(text.getEditedSource()).toBe(
    '<p class="a"><a href="/blog/3" rel="x">x</a><iframe src="//x.org"></iframe></p><b>b</b>c',
  )
  expect(
    text.cleanPasted('<img src=x onerror=alert(1)><a href="javascript:alert(1)">x</a><video src="/a.mp4"></video>'),
  ).toBe('<img src="x"><a>x</a>')
})

it.each([
  [
    '<b style="font-weight:normal"><p onclick="x">One <img src=x onerror=x></p><b>two</b></b>',
    '<p>One <img src="x"></p><b>two</b>',
  ],
  [
    'See <img src="cid:part1"><img src="file:///C:/plan.png"><img src="https://x.org/a.png">',
    'See <img src="https://x.org/a.png">',
  ],
])('pastes %j from a mail or an office program without what only looks right there', (pasted, clean) =>
  expect(open('').text.cleanPasted(pasted)).toBe(clean),
)
