import { createApp, h, nextTick, reactive } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs } from '../../../../site/testing'
import type { Field, Values } from '@/global/base/form/form-settings'
import { Pictures } from '@/global/base/form/pictures'
import FormFields from './form-fields.vue'

const camera = vi.hoisted(() => ({
  askForPictures: vi.fn<() => Promise<string[]>>(),
  claimRestoredJpeg: async () => undefined,
}))
vi.mock('@/global/file/camera', async load => ({ ...(await load<object>()), ...camera }))

const fire = (target: Element, type: string, detail?: object) =>
  target.dispatchEvent(detail ? new CustomEvent(type, { detail }) : new Event(type))

function type(input: HTMLInputElement, text: string) {
  input.value = text
  fire(input, 'input')
}

function choose(select: HTMLSelectElement, label: string) {
  select.selectedIndex = [...select.options].findIndex(option => option.label === label)
  fire(select, 'change')
}

/** The first two have no value and no title, so they aren't shown. */
const levels = [[] as never, {}, { id: 1, title: 'Junior' }, { id: 2, title: 'Senior &amp; lead' }]

it.each<[string, Partial<Field>, before: unknown, step: (input: any) => void, after: unknown]>([
  ['a text that the server lacks', {}, false, input => expect(input.value).toBe(''), false],
  ['a number', { kind: 'number' }, 3, input => type(input, '12,50'), 12.5],
  ['a number as text', { kind: 'amount' }, 3, input => type(input, '12,50'), '12.50'],
  ['a text in the place of a number', { kind: 'amount' }, 3, input => type(input, '11 - 50'), '11 - 50'],
  ['an emptied number', { kind: 'number' }, 3, input => type(input, ''), null],
  ['an address', { kind: 'email' }, '', input => type(input, 'jo@example.com '), 'jo@example.com'],
  ['a choice', { options: levels }, 1, input => choose(input, 'Senior & lead'), 2],
  ['an untouched choice', { options: levels }, '2', input => expect(input.selectedIndex).toBe(1), '2'],
  ['a choice taken back', { options: [[undefined, 'Any'], ...levels] }, 2, input => choose(input, 'Any'), undefined],
  ['a choice of none', { options: undefined }, '', select => expect(select.length).toBe(0), ''],
  ['one of a list', { kind: 'list', options: levels }, '2', input => input.click(), 1],
  ['a tick', { kind: 'tick' }, 0, input => input.click(), 1],
  ['a tick taken away', { kind: 'tick', inputProps: { off: false } }, '1', input => input.click(), false],
  ['a removed picture', { kind: 'picture' }, '/lake.jpg', button => button.click(), undefined],
  ['a place', { kind: 'place' }, undefined, input => type(input, 'Porto'), { address: 'Porto' }],
  [
    'several',
    { kind: 'several', options: levels },
    ['1', 'other'],
    async () => {
      const toggles = [...document.querySelectorAll('ion-toggle')]
      for (const [i, checked] of [false, true, true].entries()) {
        fire(toggles[i % 2]!, 'ionChange', { checked })
        await nextTick()
      }
    },
    ['other', 2, 1],
  ],
])('%s', async (_what, field, before, step, after) => {
  const { data, find } = open(field, before)
  await expect.poll(find).toBeTruthy()
  await step(find())
  expect(data.it).toEqual(after)
})

it('leaves an address as it was typed until the member leaves the field, because the cursor would move to its end', async () => {
  const { data, find } = open({ kind: 'email' }, '')
  const input = find() as HTMLInputElement
  for (const address of ['jo@exanple.com ', 'jo@example.com ']) {
    type(input, address)
    await nextTick()
    expect([input.value, data.it]).toEqual([address, address.trim()])
  }
  fire(input, 'change')
  await nextTick()
  expect(input.value).toBe('jo@example.com')
})

it('says that a text has reached its limit, because browsers cut off the rest without a word', async () => {
  const { find } = open({ inputProps: { maxlength: 5 } }, 'Rain')
  expect(document.querySelector('[role=status]')).toBeNull()
  type(find() as HTMLInputElement, 'Rainy')
  await nextTick()
  expect(document.querySelector('[role=status]')!.textContent).toContain('no more than 5 characters')
})

it.each<[Partial<Field>, before: unknown, picked: string[], after: unknown]>([
  [{ kind: 'picture' }, undefined, ['/lake.jpg'], '/lake.jpg'],
  [{ kind: 'picture' }, '', [], ''],
  [
    { kind: 'pictures' },
    new Pictures({ upload: async () => ({}) }),
    ['/1.jpg', '/2.jpg'],
    [['/1.jpg', '/2.jpg'].map(src => ({ src })), []],
  ],
])('a picture that is still being read when the form closes: %o', async (field, before, picked, after) => {
  const { data, find, close } = open(field, before)
  await expect.poll(find).toBeTruthy()
  let read = (_pictures: string[]) => {}
  camera.askForPictures.mockReturnValue(new Promise(done => (read = done)))
  find()!.click()
  close()
  read(picked)
  await new Promise(done => setTimeout(done))
  expect(JSON.parse(JSON.stringify(data.it))).toEqual(after)
})

it('adds no more pictures than allowed if the member picks again while the first ones are still being read', async () => {
  const { alert } = mockDialogs()
  const photos = new Pictures({ upload: async () => ({}) })
  const { find } = open({ kind: 'pictures', inputProps: { max: 3 } }, photos)
  await expect.poll(find).toBeTruthy()
  for (const picked of [
    ['/1.jpg', '/2.jpg'],
    ['/3.jpg', '/4.jpg'],
  ]) {
    camera.askForPictures.mockResolvedValueOnce(picked)
    find()!.click()
  }
  await expect.poll(() => photos.items.map(({ src }) => src)).toEqual(['/1.jpg', '/2.jpg', '/3.jpg'])
  expect(alert).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('only room for 1 more photo'))
})

function open(field: Partial<Field>, before: unknown) {
  const data: Values = reactive({ it: before })
  const place = document.body.appendChild(document.createElement('div'))
  const fields = [{ name: 'it', label: 'It', ...field } as Field]
  const app = createApp(() => h(FormFields, { fields, modelValue: data }))
  app.mount(place)
  onTestFinished(() => {
    app.unmount()
    place.remove()
  })
  const find = () => place.querySelector<HTMLElement>('input, select, ion-toggle, .remove, .add')
  return { data, find, close: () => app.unmount() }
}
