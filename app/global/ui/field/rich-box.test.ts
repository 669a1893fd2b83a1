import { createApp, h, nextTick, ref } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import RichBox from './rich-box.vue'

async function open(text: string) {
  const html = ref(text)
  const place = document.createElement('div')
  const box = ref<InstanceType<typeof RichBox>>()
  const app = createApp(() =>
    h(RichBox, {
      ref: box,
      label: 'Text',
      modelValue: html.value,
      'onUpdate:modelValue': text => (html.value = text!),
    }),
  )
  app.mount(place)
  onTestFinished(() => app.unmount())
  await nextTick()
  const region = place.querySelector<HTMLElement>('[role=textbox]')!
  const type = async (change: () => void) => {
    change()
    region.dispatchEvent(new Event('input'))
    await nextTick()
  }
  return { html, place, region, box: box.value!, type }
}

const face = '<img class="emojioneemoji" src="/emoticons/1.png">'
const link = '<a ng-url="#/app/user/5" href-dir="">Ana</a>'

it('changes nothing but what the member does, and draws nothing harmful', async () => {
  const { html, region, box, type } = await open(`${link} ${face}<b onclick="alert(1)">!</b>`)
  expect(html.value).toContain('onclick')
  expect(region.querySelector('img')!.getAttribute('src')).toMatch(/^http.+\/emoticons\/1\.png$/)
  expect(region.querySelector('[onclick]')).toBeNull()
  await type(() => region.append(' Yes'))
  expect(html.value).toBe(`${link} ${face}<b onclick="alert(1)">!</b> Yes`)
  box.addEmoticon('https://x.org/2.png')
  expect(html.value).toBe(
    `${link} ${face}<b onclick="alert(1)">!</b> Yes<img class="emojioneemoji" src="https://x.org/2.png">`,
  )
})

it('is empty if only a line break is left, or after its text was sent, and shows the text again if the site refuses it', async () => {
  const { html, region, box, type } = await open('x')
  await type(() => (region.innerHTML = '<br>'))
  expect(html.value).toBe('')
  await type(() => box.addEmoticon('/2.png'))
  expect(html.value).toBe('<img class="emojioneemoji" src="/2.png">')
  html.value = ''
  await nextTick()
  expect(region.innerHTML).toBe('')
  html.value = '<img class="emojioneemoji" src="/2.png">'
  await nextTick()
  expect(region.querySelector('img')).toBeTruthy()
})

it('keeps the lines of a text that has no markup', async () => {
  const { region, html } = await open('One\n2 &lt; 3')
  expect(region.innerHTML).toMatch(/^One<br[^>]*>2 &lt; 3$/)
  expect(html.value).toBe('One\n2 &lt; 3')
})

it('lets nobody edit a text of which it can show nothing', async () => {
  const { html, place, box } = await open('<template>All that I know</template>')
  expect(place.querySelector('[contenteditable]')).toBeNull()
  box.addEmoticon('/2.png')
  expect(html.value).toBe('<template>All that I know</template>')
})

it('lets nobody edit a text that is too long for a phone, but shows all of it', async () => {
  const text = `<p>${'word '.repeat(50_000)}</p><p>The end</p>`
  const { html, place, box } = await open(text)
  expect(place.querySelector('[contenteditable]')).toBeNull()
  box.addEmoticon('/2.png')
  expect(html.value).toBe(text)
  await expect.poll(() => place.textContent.endsWith('The end')).toBeTruthy()
})
