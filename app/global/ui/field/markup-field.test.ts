import { createApp, h, nextTick, ref } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import MarkupField from './markup-field.vue'
import './rich-box.vue' // which loads with the first text that needs it

async function open(came: string) {
  const text = ref<string | undefined>(came)
  const place = document.createElement('div')
  const app = createApp(() =>
    h(MarkupField, { label: 'Text', modelValue: text.value, 'onUpdate:modelValue': now => (text.value = now) }),
  )
  app.mount(place)
  onTestFinished(() => app.unmount())
  await expect.poll(() => place.querySelector('textarea, .rich-box')).toBeTruthy()
  const write = async (typed: string) => {
    const box = place.querySelector<HTMLTextAreaElement>('textarea, .rich-box')!
    Object.assign(box, box.tagName === 'TEXTAREA' ? { value: typed } : { innerHTML: typed })
    box.dispatchEvent(new Event('input'))
    await nextTick()
  }
  return { text, place, write }
}

it('shows a text without markup as it was typed, and sends it unchanged unless the member edits it', async () => {
  const { text, place, write } = await open('Tea &amp; cake<br />\nat &lt;5')
  const box = place.querySelector('textarea')!
  expect(box.value).toBe('Tea & cake\nat <5')
  await write('Tea & cake\nat <6')
  expect(text.value).toBe('Tea & cake\nat <6')
  expect(box.value).toBe('Tea & cake\nat <6')
  await write('Tea <b>&</b> cake')
  expect(text.value).toBe('Tea &lt;b&gt;&amp;&lt;/b&gt; cake')
  await write('Tea & cake\nat <5')
  expect(text.value).toBe('Tea &amp; cake<br />\nat &lt;5')
})

it('sends a text as markup until the member has deleted all markup in it', async () => {
  const { text, write } = await open('<p class="a">Tea</p>')
  await write('<b>Tea</b> &amp; cake')
  expect(text.value).toBe('<b>Tea</b> &amp; cake')
  await write('Tea &amp; cake<br>at five')
  expect(text.value).toBe('Tea & cake\nat five')
})
