import { createApp, h } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../site/testing'
import type { Form } from '@/global/base/form/form'
import { type Field, readOptions } from '@/global/base/form/form-settings'
import { router } from '@/global/navigation/router'
import type { Screen } from '@/global/screens'
import { startSession } from '@/global/session/session'
import { toTypedText } from '@/global/text/markup'
import '@/global/ui/field/rich-box.vue'
import FormBody from '@/global/ui/form/form-body.vue'
import packages from './packages'

const screens = packages.flatMap(({ screens = [] }) => screens as Screen[])
const components = await Promise.all(screens.map(({ component }) => component()))
/** All screens that are forms. `open` makes the form with the parameters of its sample address. */
const forms = screens.flatMap(({ path, sample = '', props }, i) => {
  const { make } = components[i]!.default as { make?: (props: object) => Form }
  const values = sample.split('/')
  const params = path.split('/').map((part, n) => [part.replace(/\W/g, ''), part.startsWith(':') && values[n]])
  return make ? [{ name: path, sample, open: () => make({ ...Object.fromEntries(params), ...props }) }] : []
})

it('leads back past every form', () => {
  const recorded = screens.filter(({ history }, i) => 'make' in components[i]!.default && history !== false)
  expect(recorded, 'A form needs `history: false`').toEqual([])
})

const texts = {
  // Written in the site's own editor. The app can't show all of it.
  written:
    '<p class="lead" style="color: red">Tea &amp; cake&hellip;</p><video controls><source src="/a.mp4" /></video>\n' +
    '<!-- pagebreak --><iframe src="https://www.google.com/maps/embed"></iframe><a name=here></a>' +
    '<table><tr><td width=9><img src="/a.png" align="left" /><br />The end</td></tr></table>',
  typed: 'Tea & cake <3\nat five, "D\'Arcy"\n',
}

/** What the member adds to each text. */
const SIGN = '¶'

/** Renders a form, and returns its text boxes. */
async function renderTextBoxes(form: Form) {
  await expect.poll(() => form.isReady).toBe(true)
  const place = document.createElement('div')
  const app = createApp(() => h(FormBody, { form }))
  app.mount(place)
  onTestFinished(() => app.unmount())
  // The component of boxes for markup is loaded only when the first form needs it.
  await new Promise(done => setTimeout(done))
  return [...place.querySelectorAll<HTMLElement>('[data-field]')].flatMap(field => {
    const box = field.querySelector<HTMLInputElement>('.rich-box, textarea, input:not([type], [inputmode])')
    const isText = typeof form.data[field.dataset.field!] === 'string'
    return box && !box.disabled && isText ? [{ name: field.dataset.field!, box, isLong: box.tagName !== 'INPUT' }] : []
  })
}

function typeSign(box: HTMLInputElement) {
  if (box.matches('.rich-box')) {
    const nodes = document.createTreeWalker(box, NodeFilter.SHOW_TEXT)
    let last: Text | undefined
    while (nodes.nextNode()) if (nodes.currentNode.textContent!.trim()) last = nodes.currentNode as Text
    last!.data += SIGN
  } else box.value += SIGN
  box.dispatchEvent(new Event('input'))
}

it('knows of every form which choices say who may see something', async () => {
  mockSite()
  startSession({ token: 'sample-token', iUserId: 1 })
  const opened = forms.map(({ name, open }) => ({ name, form: open() }))
  await expect.poll(() => opened.filter(({ form }) => !form.isReady).map(({ name }) => name)).toEqual([])
  const choices = opened.flatMap(({ form }) => form.shownFields.filter(({ options }) => options))
  const sayWho = choices.filter(({ name, label }) => /auth(?!or)|priva|visib|\bwho\b/i.test(`${name} ${label}`))
  expect(sayWho.length).toBeGreaterThan(20)
  expect(sayWho.filter(({ isPrivacy }) => !isPrivacy)).toEqual([])
})

/** Returns another value for a text or an option. Undefined for other kinds of fields. */
function changeValue({ kind = 'text', options }: Field, value: unknown): unknown {
  const isOther = (option: unknown) => String(option) !== String(value)
  if (options) return readOptions(options).map(option => option.value).find(isOther) // prettier-ignore
  return ['text', 'title', 'markup', 'name'].includes(kind as string) && value ? `${String(value)} ${SIGN}` : undefined
}

it.each(forms.filter(({ sample }) => sample))(
  '$name keeps what is changed on the phone and on the tablet at the same time',
  async ({ open }) => {
    mockSite()
    mockDialogs()
    vi.spyOn(router, 'push').mockResolvedValue()
    startSession({ token: 'sample-token', iUserId: 1 })
    const openForms = async () => {
      const opened = [open(), open()] as const
      await expect.poll(() => opened.every(({ isReady }) => isReady)).toBe(true)
      return opened
    }
    const [phone, tablet] = await openForms()
    const names = phone.shownFields
      .filter(field => changeValue(field, phone.data[field.name]) !== undefined)
      .map(({ name }) => name)
    if (phone.isNew || names.length < 2) return
    const change = (form: Form, name: string) => {
      const field = form.shownFields.find(field => field.name === name)!
      return (form.data[name] = changeValue(field, form.data[name]))
    }
    const changed = [change(phone, names[0]!), change(tablet, names.at(-1)!)]
    await phone.save()
    await tablet.save()
    const [form] = await openForms()
    const saved = [form.data[names[0]!], form.data[names.at(-1)!]]
    expect(saved.map(toTypedText)).toEqual(changed.map(toTypedText))
  },
)

/** Returns all values in a reply with their paths, and the texts without `SIGN`. */
const flatten = (value: unknown, path = ''): [string, unknown][] =>
  value && typeof value === 'object'
    ? Object.entries(value).flatMap(([key, part]) => flatten(part, `${path}.${key}`))
    : [[path, typeof value === 'string' ? value.replaceAll(SIGN, '') : value]]

it.each(forms.filter(({ sample }) => sample))(
  '$name changes nothing on the site but what the member changes',
  { timeout: 100_000 },
  async ({ open }) => {
    mockSite()
    // Some replies contain times that depend on the current time, so the clock stands still.
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now())
    onTestFinished(() => clock.mockRestore())
    const { alert } = mockDialogs()
    vi.spyOn(router, 'push').mockResolvedValue()
    startSession({ token: 'sample-token', iUserId: 1 })

    for (const [kind, text] of Object.entries(texts)) {
      const first = open()
      const fields = await renderTextBoxes(first)
      // A form without any text adds something new, so there is nothing that it could change by mistake.
      if (!fields.some(({ name }) => first.data[name])) return
      for (const { name, isLong } of fields) first.data[name] = isLong ? text : `${first.data[name]} & co`
      await first.save()

      for (const { name } of fields) {
        const form = open()
        const { box } = (await renderTextBoxes(form)).find(field => field.name === name)!
        const before = flatten(form.reply)
        typeSign(box)
        await form.save()
        expect(alert.mock.calls).toEqual([])
        const next = open()
        await expect.poll(() => next.isReady).toBe(true)
        expect(next.reply, `${name}, ${kind}`).not.toEqual(form.reply)
        expect(flatten(next.reply), `${name}, ${kind}`).toEqual(before)
      }
    }
  },
)
