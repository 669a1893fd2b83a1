import { effectScope, nextTick } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { useDialogs, useSite } from '../../../site/testing'
import { sessionEnds, startSession } from '@/global/session/session'
import { Form } from '@/global/base/form/form'
import { pause, restoreEntered } from './restore-entered'

const api = 'video/create'
const everyone = { id: 'everyone', title: 'Everyone' }
const onlyMe = { id: 'owner', title: 'Only Me' }

beforeEach(() => startSession({ token: 'sample-token', iUserId: 1 }))

async function open(options = [everyone, onlyMe]) {
  useSite().next('video/form', { reply: { options } })
  const scope = effectScope()
  const make = () =>
    new Form({
      load: { api: 'video/form' },
      fields: (_data, reply) => [
        { name: 'sTitle', label: 'Title', start: '' },
        { name: 'auth_view', label: 'Privacy', options: reply.options },
        { name: 'sPassword', label: 'Password', kind: 'password', start: '' },
        { name: 'photoPath', label: 'Photo', kind: 'picture' },
      ],
      api,
      next: () => false,
    })
  const form = scope.run(make)!
  await expect.poll(() => form.isReady).toBe(true)
  await nextTick()
  return { form, scope }
}

const hide = () => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
}
const openCamera = () => void pause(new Promise(() => {}))

it.each([
  ['words and choices together', {}],
  ['nothing if a choice is no longer offered', { options: [everyone], comes: false }],
  ['nothing in another session', { before: () => sessionEnds.emit(), comes: false }],
  ['nothing that the site has taken meanwhile', { sends: true, comes: false }],
  ['what may have arrived, and says so', { sends: true, isLate: true, says: 'may have arrived' }],
  [
    'a form without its photo, and says so',
    { photoPath: 'blob:http://localhost/1', says: 'is missing', leave: openCamera },
  ],
] as [string, any][])('after the phone has ended the app, brings back %s', async (_what, row) => {
  const { options, before, comes = true, sends, isLate, photoPath, says, leave = hide } = row
  const { alert } = useDialogs()
  vi.spyOn(console, 'warn').mockReturnValue()
  restoreEntered()
  const { form, scope } = await open()
  Object.assign(form.data, { sTitle: 'For me', auth_view: 'owner', sPassword: 'river-4', photoPath })
  if (sends) {
    const site = useSite()
    site.next(api, 'slow')
    void form.save()
    await expect.poll(() => site.asked(api)).toHaveLength(1)
  }
  leave()
  if (sends && !isLate) await expect.poll(() => localStorage.getItem('entered'), { timeout: 3000 }).toBeNull()
  expect(localStorage.getItem('entered') ?? '').not.toContain('river')
  before?.()

  // The next run of the app.
  scope.stop()
  restoreEntered()
  const { form: next } = await open(options)
  expect(next.data).toMatchObject(
    comes ? { sTitle: 'For me', auth_view: 'owner', sPassword: '' } : { sTitle: '', auth_view: 'everyone' },
  )
  expect(alert.mock.calls.flat().join()).toContain(says ?? '')
  expect(alert).toHaveBeenCalledTimes(says ? 1 : 0)
  vi.restoreAllMocks()
})
