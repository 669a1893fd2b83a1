import { createApp, defineComponent, h, KeepAlive, nextTick, ref } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { TeamDocument } from './document'
import DocumentView from './document-view.vue'

it.each([
  [{ sExtention: 'mp4' }, 'picture'],
  [{ sEmbed: '<p>x</p>', sExtention: 'mp4' }, 'film'],
  [{ sEmbed: '<p>x</p>', sExtention: 'mp3' }, 'sound'],
  [{ sEmbed: '<p>x</p>', sExtention: 'MP4' }, 'frame'],
  [{ sEmbed: '<p>x</p>' }, 'frame'],
])('%o is a %s', (document, kind) => expect(TeamDocument.from(document).getKind()).toBe(kind))

it.each([
  ['What is it <em>for</em>? / 2026', '/file/a.b/5.PDF?v=2.1', 'What is it for 2026.PDF'],
  ['Plan.pdf', 'https://x.org/5.pdf', 'Plan.pdf'],
  ['../../etc/passwd', 'https://x.org/a', 'etc passwd'],
  ['Für &quot;alle&quot; 🎉', 'https://x.org/a.mp4', 'Für alle 🎉.mp4'],
  [' . ', 'https://x.org/a.mp3', 'document.mp3'],
  [null, undefined, 'document'],
  ['x'.repeat(300), 'https://x.org/a.jpg', 'x'.repeat(60) + '.jpg'],
])('saves %s from %s as %s', (title, file, name) => expect(TeamDocument.from({ title, file }).getFileName()).toBe(name))

it.each([
  [false, true],
  [true, false],
])('plays a sound at once unless the member has left by then: %s', async (isAway, plays) => {
  const document = TeamDocument.from({ sEmbed: 'x', sExtention: 'mp3' })
  const state = ref({ isAway: false, isLoaded: false })
  const view = ref()
  const Screen = defineComponent(() => () => (state.value.isLoaded ? h(DocumentView, { ref: view, document }) : h('p')))
  const app = createApp(() => h(KeepAlive, () => (state.value.isAway ? h('i') : h(Screen))))
  app.mount(window.document.createElement('div'))
  onTestFinished(() => app.unmount())
  state.value.isAway = isAway
  await nextTick()
  state.value.isLoaded = true
  await nextTick()
  expect(view.value.$el.querySelector('audio').autoplay).toBe(plays)
})
