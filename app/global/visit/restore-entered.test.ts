import { effectScope, nextTick, reactive } from 'vue'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { recoverPhoto } from '@/global/device/taken-photo'
import { sessionBegins, startSession } from '@/global/session/session'
import { forgetSession } from '@/global/visit/end-session'
import { Form } from '@/global/base/form/form'
import { restoreKeptForm } from '@/global/base/form/kept-form'
import { keepInput, KeptInput } from './restore-entered'
import { storeEntered } from './stored-entered'

const api = 'video/create'
const everyone = { id: 'everyone', title: 'Everyone' }
const onlyMe = { id: 'owner', title: 'Only Me' }
const sport = { id: 1, title: 'Sport' }
const music = { id: 2, title: 'Music' }

const signIn = (iUserId = 1) => startSession({ token: 'sample-token', iUserId })
beforeEach(() => {
  forgetSession()
  localStorage.clear()
  signIn()
})

async function open(options = [everyone, onlyMe], categories = [sport, music]) {
  mockSite().next('video/form', { reply: { options, categories } })
  const scope = effectScope()
  const make = () =>
    new Form({
      load: { api: 'video/form' },
      fields: (_data, reply) => [
        { name: 'sTitle', label: 'Title', initial: '' },
        { name: 'auth_view', label: 'Privacy', options: reply.options, isPrivacy: true },
        { name: 'iCategory', label: 'Category', options: reply.categories },
        { name: 'sPassword', label: 'Password', kind: 'password', initial: '' },
        { name: 'photoPath', label: 'Photo', kind: 'picture' },
      ],
      api,
      next() {},
    })
  const form = scope.run(make)!
  await expect.poll(() => form.isReady).toBe(true)
  await nextTick()
  return { form, scope }
}

const getStored = () => localStorage.getItem('entered') ?? ''
const hide = () => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
}
/** Stands for the start of the app after the phone has ended it. */
const restart = () => sessionBegins.emit()

/** Stands for the photo that comes with the start if the phone has ended the app while its camera was open. */
function restoreNewPhoto() {
  localStorage.setItem('photoFor', JSON.stringify({ address: location.hash, name: 'Photo' }))
  recoverPhoto({ pluginId: 'Camera', methodName: 'getPhoto', success: true, data: { webPath: '/new.jpg' } })
}

const all = { sTitle: 'For me', auth_view: 'owner', iCategory: 2, sPassword: '' }
const nothing = { sTitle: '', auth_view: 'everyone', iCategory: 1 }

it.each([
  ['words and choices together', {}],
  [
    'what was entered while the app was in front',
    { leave: () => expect.poll(getStored, { timeout: 3000 }).not.toBe('') },
  ],
  [
    'nothing if who may see it can no longer be chosen, and says so once',
    { options: [everyone], comes: nothing, says: 'text was: “For me”', isOnce: true },
  ],
  ['the rest if another choice is gone', { categories: [sport], comes: { ...all, iCategory: 1 } }],
  ['nothing for another member', { before: () => signIn(2), comes: nothing }],
  ['all of it after a sign-out', { before: () => (forgetSession(), signIn(2), signIn()) }],
  ['nothing that the site has taken meanwhile', { sends: true, comes: nothing }],
  ['what may have arrived, and says so', { sends: true, isLate: true, says: 'may have arrived' }],
  [
    'a form without its photo, and says so',
    { photoPath: 'blob:http://localhost/1', says: 'is missing', leave: storeEntered },
  ],
  [
    'a form without its photo, and says so although the member has taken a new one',
    { photoPath: 'blob:http://localhost/1', says: 'is missing', before: restoreNewPhoto },
  ],
] as [string, any][])('after the phone has ended the app, brings back %s', async (_what, row) => {
  const { options, categories, before, comes = all, sends, isLate, photoPath, says, isOnce, leave = hide } = row
  const { alert } = mockDialogs()
  vi.spyOn(console, 'warn').mockReturnValue()
  const { form, scope } = await open()
  Object.assign(form.data, { ...all, sPassword: 'river-4', photoPath })
  if (sends) {
    const site = mockSite()
    site.next(api, 'slow')
    void form.save()
    await expect.poll(() => site.asked(api)).toHaveLength(1)
  } else await leave()
  await nextTick()
  // The storage is cleared without any further input, because the app may end right after the response.
  if (sends && !isLate) await expect.poll(getStored, { timeout: 3000 }).toBe('')
  expect(getStored()).not.toContain('river')
  before?.()

  // As long as the member changes nothing, the same happens after each restart.
  let opened = { form, scope }
  for (let times = 1; times <= 2; times++) {
    restart()
    // The member leaves the form and comes back, and isn't told again.
    for (let visit = 1; visit <= 2; visit++) {
      opened.scope.stop()
      await nextTick()
      opened = await open(options, categories)
      expect(opened.form.data).toMatchObject(comes)
      expect(alert.mock.calls.flat().join()).toContain(says ?? '')
      expect(alert).toHaveBeenCalledTimes(says ? (isOnce ? 1 : times) : 0)
    }
    hide()
  }
  vi.restoreAllMocks()
})

it.each([
  ['refused', 'For me'],
  ['taken', ''],
])('puts back what was sent from a closed input only if it is %s', async (_what, text) => {
  const open = (text = '', isSending = false) => {
    const box = reactive({ text, isSending })
    const read = () => box.text || undefined
    const write = (text: string) => (box.text = text)
    return { box, close: keepInput({ place: 'box', read, write, isOnItsWay: () => box.isSending }) }
  }
  const { box, close } = open('For me', true)
  close()
  const next = open()
  expect(next.box.text).toBe('')
  next.close()
  Object.assign(box, { text, isSending: false })
  await nextTick()
  expect(open().box.text).toBe(text)
})

it('keeps nothing of a text that the site has taken, if the member has only come back to a copy of it', () => {
  const open = (text = '', isSending = false) => {
    const box = reactive({ text, isSending })
    const read = () => box.text || undefined
    const write = (text: string) => (box.text = text)
    const input = new KeptInput({ place: 'box', read, write, isOnItsWay: () => box.isSending, isEdit: () => true })
    input.open()
    return { box, input }
  }
  const sent = open('New', true)
  sent.input.close()
  const copy = open()
  copy.input.close()
  copy.input.open()
  expect(copy.box.text).toBe('New')
  Object.assign(sent.box, { text: '', isSending: false })
  copy.input.close()
  expect(open().box.text).toBe('')
})

it('puts a refused text into the next form, and not into one that has been saved and is about to close', async () => {
  const site = mockSite()
  mockDialogs()
  const open = async () => {
    const scope = effectScope()
    const next = () => new Promise<void>(() => {})
    const form = scope.run(() => new Form({ fields: [{ name: 'sTitle', label: 'Title', initial: '' }], api, next }))!
    await nextTick()
    return { form, close: () => scope.stop() }
  }
  let answer = (_reply: object) => {}
  site.next(api, { change: () => new Promise(done => (answer = done)) })
  const refused = await open()
  refused.form.data.sTitle = 'Refused'
  const saving = refused.form.save()
  refused.close()
  const saved = await open()
  saved.form.data.sTitle = 'Saved'
  void saved.form.save()
  await expect.poll(() => saved.form.isUnsaved).toBe(false)
  answer({ error_code: 1 })
  await saving
  await nextTick()
  expect(saved.form.data.sTitle).toBe('Saved')
  saved.close()
  expect((await open()).form.data.sTitle).toBe('Refused')
})

it('shows an alert with texts that no longer fit anywhere', async () => {
  const { alert } = mockDialogs()
  vi.spyOn(console, 'warn').mockReturnValue()
  const box = { place: 'box', read: () => ({ id: 'a-7', text: 'Bring <the> ladder' }), write: () => {} }
  keepInput(box)
  hide()
  restart()
  const write = () => {
    throw new Error('It has changed')
  }
  keepInput({ ...box, read: () => undefined, write })
  restoreKeptForm([], {}, { changed: ['sNote', 'iType'], values: { sNote: 'And the &lt;rope&gt;', iType: '3' } }, true)
  const told = ['Bring &lt;the&gt; ladder', 'And the &lt;rope&gt;'].map(text => [
    `This can no longer be entered here: “${text}”`,
  ])
  expect(alert.mock.calls).toEqual(told)
  vi.restoreAllMocks()
})

it('reads a long text only when the member pauses, or after ten seconds, and stores what there is room for', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const write = (place: string) => {
    const box = reactive({ text: '' })
    const read = vi.fn(() => box.text || undefined)
    keepInput({ place, read, write: text => (box.text = text) })
    return { box, read }
  }
  const long = write('long')
  const short = write('short')
  vi.advanceTimersByTime(1000)
  long.read.mockClear()
  short.box.text = 'Hi'
  for (let i = 0; i < 50; i++) {
    long.box.text += 'letter '
    vi.advanceTimersByTime(100)
  }
  expect(long.read).not.toHaveBeenCalled()
  for (let i = 0; i < 60; i++) {
    long.box.text += 'letter '
    vi.advanceTimersByTime(100)
  }
  expect(long.read).toHaveBeenCalledOnce()
  long.read.mockClear()
  const setItem = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, text) {
    if (text.length > 200) throw new DOMException('', 'QuotaExceededError')
    Object.defineProperty(this, key, { value: text, configurable: true, enumerable: true, writable: true })
  })
  vi.advanceTimersByTime(1000)
  setItem.mockRestore()
  expect(long.read).toHaveBeenCalledOnce()
  expect(getStored()).toContain('Hi')
  expect(getStored()).not.toContain('letter')
})
