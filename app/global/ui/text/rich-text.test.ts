import { Browser } from '@capacitor/browser'
import { Capacitor } from '@capacitor/core'
import { createApp, h, KeepAlive, nextTick, ref, type VNode } from 'vue'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { device } from '@/global/device/state'
import { setLanguage } from '@/global/language/language'
import { router } from '@/global/navigation/router'
import { retrySucceeded } from '@/global/request/auto-reload'
import type { Frames } from '@/global/text/clean'
import { $site } from '@/settings/site'
import AppLink from './app-link.vue'
import CutText from './cut-text.vue'
import { pictureTapped } from './picture-tapped'
import RichText from './rich-text.vue'

vi.mock('@capacitor/browser', () => ({ Browser: { open: vi.fn(async () => {}) } }))
vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(true)
const push = vi.spyOn(router, 'push').mockResolvedValue()
const system = vi.spyOn(window, 'open').mockReturnValue(null)
beforeEach(() => void vi.clearAllMocks())

function draw(render: () => VNode): HTMLElement {
  const place = document.body.appendChild(document.createElement('div'))
  const app = createApp(render)
  app.mount(place)
  onTestFinished(() => {
    app.unmount()
    place.remove()
  })
  return place
}

const drawText = (html: unknown, frames?: Frames) =>
  draw(() => h(RichText, { html, frames })).querySelector('.rich-text')!

it.each([
  ['<script>alert(1)</script>ok', 'ok'],
  [
    '<img src="https://x.org/a.png" onerror="alert(1)">',
    '<img src="https://x.org/a.png" loading="lazy" aria-label="Picture">',
  ],
  ['<a href="javascript:alert(1)">x</a>', '<a>x</a>'],
  ['<a href=" java\tscript:alert(1)">x</a>', '<a>x</a>'],
  ['<a ng-url="javascript:alert(1)" href="data:text/html,<script>alert(1)</script>">x</a>', '<a>x</a>'],
  ['<svg><a href="javascript:alert(1)"><text>x</text></a><script>alert(1)</script></svg>', ''],
  ['<math><mtext><style><img src=x onerror=alert(1)></style></mtext></math>', ''],
  ['<b>{{ constructor.constructor("alert(1)")() }}</b>', '<b>{{ constructor.constructor("alert(1)")() }}</b>'],
  ['<form action="//x.org"><input name="password"><button>Sign in</button></form>', 'Sign in'],
  [
    '<style>* { display: none }</style><p style="position: fixed; inset: 0" class="float-button" id="app">x</p>',
    '<p>x</p>',
  ],
  ['<iframe srcdoc="<script>parent.alert(1)</script>"></iframe><i onclick="alert(1)">x</i>', '<i>x</i>'],
  ['<iframe src="javascript:alert(1)"></iframe>', ''],
  ['<a href="https://x.org" aria-label="Ann">x</a>', '<a href="https://x.org/">x</a>'],
  ['<iframe src="javascript://youtube.com/embed/%0aalert(1)"></iframe>', ''],
  [`<iframe src="${location.origin}/#/app/x"></iframe>`, `<a href="#/app/x">${location.host}/#/app/x</a>`],
  ['<base href="//x.org"><meta http-equiv="refresh" content="0;//x.org"><object></object>', ''],
  // Thousands of such cells would freeze the screen.
  ['<table><td colspan="1000">x</table>', '<table><tbody><tr><td colspan="20">x</td></tr></tbody></table>'],
  ['a<br><br />\n<br/><br>b', 'a<br><br>b'],
  ['<p><!--StartFragment-->I &lt;3 tea<!--more--></p>', '<p>I &lt;3 tea</p>'],
  [
    '<h2><img src=x onerror=alert(1)//>Ann',
    `<h2><img src="${$site.siteUrl}x" loading="lazy" aria-label="Picture">Ann</h2>`,
  ],
])('draws nothing harmful of %s', (html, clean) => {
  expect(drawText(html).innerHTML).toBe(clean)
})

it('completes the addresses of pictures, asks other sites over https and drops their sizes', () => {
  const text = drawText(
    '<img width="900" src="/file/a.png"><img src="http://cdn.org/b.png"><img class="emojioneemoji" src=\'c.png\'/>',
  )
  expect([...text.querySelectorAll('img')].map(picture => picture.getAttribute('src'))).toEqual([
    $site.siteHost + '/file/a.png',
    'https://cdn.org/b.png',
    $site.siteUrl + 'c.png',
  ])
  expect(text.querySelector('[width]')).toBeNull()
})

const video = 'https://www.youtube.com/embed/a1B2c3D4e_-'
const file = 'https://docs.google.com/gview?url=https://x.org/a.pdf'

it.each([
  ['//www.youtube.com/embed/a1B2c3D4e_-', 'players', 'frame', video],
  ['http://player.vimeo.com/video/5?h=1', 'players', 'frame', 'https://player.vimeo.com/video/5?h=1'],
  ['https://www.youtube.com/redirect?q=//x.org', 'players', 'link', 'https://www.youtube.com/redirect?q=//x.org'],
  ['https://youtube.com.x.org/embed/5', 'players', 'link', 'https://youtube.com.x.org/embed/5'],
  ['https://youtube.com@x.org/embed/5', 'players', 'link', 'https://youtube.com@x.org/embed/5'],
  ['/sign-in', 'players', 'link', $site.siteUrl + 'sign-in'],
  [file, 'players', 'link', file],
  [file, 'documents', 'frame', file],
  [video, 'documents', 'frame', video],
  [video, 'none', 'text', undefined],
  ['https://x.org', 'none', 'text', undefined],
] as const)('of a frame with %s, a text that may hold %s shows a %s', (src, frames, shown, address) => {
  const text = drawText(`<iframe class="v" width="900" src="${src}"><p>No frames</p></iframe>`, frames)
  const frame = text.querySelector('iframe')
  expect({
    frame: frame?.getAttribute('src'),
    link: text.querySelector('a')?.getAttribute('href'),
  }).toEqual({ frame: undefined, link: undefined, [shown]: address })
  if (frame) expect(frame.getAttribute('sandbox')).not.toMatch(/popups|top-navigation|^$/)
})

it("opens a video in the browser where an iPhone's app can't play it", async () => {
  const platform = vi.spyOn(Capacitor, 'getPlatform').mockReturnValue('ios')
  onTestFinished(() => void platform.mockRestore())
  const text = drawText(
    `<iframe src="${video}?rel=0"></iframe><iframe src="https://player.vimeo.com/video/5"></iframe>`,
  )
  expect(text.querySelectorAll('iframe')).toHaveLength(1)
  // Vue ignores a tap in the same millisecond in which the text was drawn.
  await new Promise(done => setTimeout(done, 2))
  text.querySelector<HTMLElement>('[alt="Play video"]')!.click()
  expect(Browser.open).toHaveBeenCalledWith({ url: 'https://www.youtube.com/watch?v=a1B2c3D4e_-' })
})

it.each([
  ['<video autoplay src="/a.mp4" onplay="alert(1)" width="900"></video>', 'video'],
  ['<video><source src="/a.mp4"><source src="javascript:alert(1)"><track src="x">No video</video>', 'video'],
  ['<audio style="position: fixed"><source src="/a.mp4"></audio>', 'audio'],
])('plays %s when somebody says so', (html, kind) => {
  const media = drawText(html).querySelector(kind)!
  expect(media.getAttributeNames()).toEqual(['controls', 'playsinline', 'preload'])
  expect(media.innerHTML).toBe(`<source src="${$site.siteUrl}a.mp4">`)
})

it('shows a link in place of media that the app can’t play', () => {
  const text = drawText('<video src="https://x.org/a.mov"></video><embed src="https://x.org/a.swf">')
  text.querySelector('source')!.dispatchEvent(new Event('error'))
  expect([...text.querySelectorAll('a')].map(({ href }) => href)).toEqual([
    'https://x.org/a.mov',
    'https://x.org/a.swf',
  ])
})

it('tries again to load a broken picture, and changes the text only once that has worked', async () => {
  const copy = document.createElement('img')
  vi.stubGlobal('Image', function () {
    return copy
  })
  onTestFinished(() => void vi.unstubAllGlobals())
  const isOpen = ref(true)
  const tab = h(RichText, { html: '<img src="/a.png">' })
  const text = draw(() => h(KeepAlive, () => (isOpen.value ? tab : h('i')))).querySelector('.rich-text')!
  const picture = text.querySelector('img')!
  picture.dispatchEvent(new Event('error'))
  for (isOpen.value of [false, true]) await nextTick()
  const recoveries = [
    async () => {
      for (device.isOnline of [false, true]) await nextTick()
    },
    () => void (device.network = 'cellular'),
    () => retrySucceeded.emit(),
  ]
  for (const recover of recoveries) {
    await nextTick()
    expect([copy.src, picture.hidden, text.contains(picture)]).toEqual([picture.src, true, true])
    copy.removeAttribute('src')
    copy.dispatchEvent(new Event('error'))
    await recover()
  }
  await expect.poll(() => copy.src).toBe(picture.src)
  copy.dispatchEvent(new Event('load'))
  await expect.poll(() => text.contains(copy)).toBe(true)
})

it('draws a long text to its end, with all that is in it', async () => {
  const paragraph = `<p>${'word '.repeat(300)}<b>!</b></p>`
  const picture = `<img src="data:image/png;base64,${'A'.repeat(300_000)}">`
  const text = drawText(`<div class="text">${picture}${paragraph.repeat(400)}<a href="#/app/goals">The end</a></div>`)
  await expect.poll(() => text.querySelector('a')).toBeTruthy()
  expect(text.querySelectorAll('img')).toHaveLength(1)
  expect(text.querySelectorAll('b')).toHaveLength(400)
})

it.each(['<a ', '<b>', '<div>', '<template>', '<a href="#/app/x">', '<p><b><i><u><s><em>', '<table><td><b>', '&#769;'])(
  'is not held up by %s a hundred thousand times',
  sign => {
    expect(drawText('Hi ' + sign.repeat(100_000)).textContent).toMatch(/^Hi/)
  },
)

it.each([
  [5, '5'],
  [0, '0'],
  [null, ''],
  [false, ''],
  [{ text: 'x' }, ''],
])('draws %j for a text', (html, text) => {
  expect([drawText(html).textContent, draw(() => h(CutText, { html, limit: 3 })).textContent]).toEqual([text, text])
})

it.each([
  ['<a ng-url="#/app/user/5" href-dir class="x">x</a>', 'app', '#/app/user/5'],
  ['<a href="#app/goal/5">x</a>', 'app', '#/app/goal/5'],
  ["<a href='#/app/goal/5'>x</a>", 'app', '#/app/goal/5'],
  [
    '<a href="javascript:void(0)" ng-click="filterHashTag(\'früh/spät\')">x</a>',
    'app',
    '#/app/newsfeed/hashtag/fr%C3%BCh%2Fsp%C3%A4t',
  ],
  ['<a href-dir external-url="http://x.org/?a=1&amp;b=2">x</a>', 'browser', 'http://x.org/?a=1&b=2'],
  ['<a href="https://x.org" target="_top"><b>x</b></a>', 'browser', 'https://x.org/'],
  ['<a href="/blog/3">x</a>', 'browser', $site.siteUrl + 'blog/3'],
  [`<a href="${location.origin}/?v=2#/app/goal/5">x</a>`, 'app', '#/app/goal/5'],
  [`<a href="${location.origin}#//app/signup">x</a>`, 'row', undefined],
  ['<a href="AIMWELL://app/goal/5">x</a>', 'app', '#/app/goal/5'],
  ['<a href="http://www.aimwell.example/?from=mail#/app/goal/5">x</a>', 'app', '#/app/goal/5'],
  ['<a href="/blog/3#/comments">x</a>', 'browser', $site.siteUrl + 'blog/3#/comments'],
  ['<a href="mailto:ann@x.org">x</a>', 'system', 'mailto:ann@x.org'],
  ['<a href="tel:+49123">x</a>', 'system', 'tel:+49123'],
  ['<a href="file:///etc/passwd">x</a>', 'row', undefined],
  ['<a href="#top">x</a>', 'row', undefined],
  ['x', 'row', undefined],
])('a tap on %s opens the %s', async (html, place, address) => {
  // On a phone, the app's own address isn't that of the site.
  const { siteHost } = $site
  $site.siteHost = 'https://aimwell.example'
  onTestFinished(() => void ($site.siteHost = siteHost))
  const text = draw(() => h(AppLink, { url: '#/app/row' }, () => h(RichText, { html }))).querySelector('.rich-text')!
  // Vue ignores a tap in the same millisecond in which the row was drawn.
  await new Promise(done => setTimeout(done, 2))
  const stays = !(text.querySelector('b, a') ?? text).dispatchEvent(
    new MouseEvent('click', { bubbles: true, cancelable: true }),
  )
  expect(stays).toBe(true)
  expect({
    app: push.mock.calls.map(([to]) => '#' + to),
    browser: vi.mocked(Browser.open).mock.calls.map(([{ url }]) => url),
    system: system.mock.calls.map(([url]) => url),
  }).toEqual({
    app: [],
    browser: [],
    system: [],
    ...(place === 'row' ? { app: ['#/app/row'] } : { [place]: [address] }),
  })
})

it('passes a tapped hashtag to the feed around it', () => {
  const onHashtag = vi.fn()
  draw(() => h(RichText, { html: '<a ng-click="filterHashTag(\'run\')">#run</a>', onHashtag }))
    .querySelector('a')!
    .click()
  expect(onHashtag).toHaveBeenCalledWith('run')
  expect(open).not.toHaveBeenCalled()
})

it.each([
  ['<a href="javascript:void(0)"><img src="/lake.jpg"></a>', 1],
  ['<a href="#/app/goals"><img src="/lake.jpg"></a>', 0],
])('enlarges a picture unless it leads somewhere: %s', (html, times) => {
  const width = vi.spyOn(HTMLImageElement.prototype, 'width', 'get').mockReturnValue(320)
  const enlarge = vi.fn()
  onTestFinished(pictureTapped.add(enlarge))
  onTestFinished(() => width.mockRestore())
  drawText(html).querySelector('img')!.click()
  expect(enlarge).toHaveBeenCalledTimes(times)
})

it('cuts a long text, opens it and closes it', async () => {
  const place = draw(() => h(CutText, { html: '<b>Tom</b> &amp; Jerry run', limit: 5, more: 'View More' }))
  const press = async () => {
    place.querySelector('button')!.click()
    await Promise.resolve()
  }
  expect(place.textContent).toBe('Tom &...View More')
  await press()
  expect(place.querySelector('b')!.textContent).toBe('Tom')
  expect(place.textContent).toBe('Tom & Jerry runLess')
  await press()
  expect(place.textContent).toBe('Tom &...View More')
})

it('labels the button of a cut text in the new language when that changes', async () => {
  onTestFinished(() => setLanguage('en', 'en'))
  const place = draw(() => h(CutText, { html: 'Long text', limit: 4 }))
  setLanguage('de', 'en', { More: 'Mehr' })
  await nextTick()
  expect(place.textContent).toBe('Long...Mehr')
})

it('leaves a cut text as it is when the screen has its own way to show more', async () => {
  const onMore = vi.fn()
  const place = draw(() => h(CutText, { html: 'Long text', limit: 4, onMore }))
  place.querySelector('button')!.click()
  await Promise.resolve()
  expect(onMore).toHaveBeenCalledOnce()
  expect(place.textContent).toBe('Long...More')
})
