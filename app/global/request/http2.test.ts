import { expect, it, onTestFinished, vi } from 'vitest'
import { Capacitor } from '@capacitor/core'
import { mockSite } from '../../../site/testing'
import { nextTick } from 'vue'
import { device } from '@/global/device/state'
import { getDataVersion } from './changes'
import { $file } from '@/global/file/file'
import { $http2, headers, type HttpSettings } from './http2'
import { emptyReplyCache } from './reply-cache'
import { Cancelled } from './reply'
import { cancelTransfers, transferText } from '@/global/file/running-transfers'
import { startSession } from '@/global/session/session'

it.each([
  ['android', 'file:///camera/photo.jpg', undefined, 'photo.jpg', 'image/jpeg'],
  ['android', 'content://media/images?id=5412', undefined, '5412.jpg', 'image/jpeg'],
  ['android', 'content://media/images/77', undefined, '77.jpg', 'image/jpeg'],
  ['ios', 'blob:capacitor://localhost/0a-1b', undefined, '0a-1b.jpg', 'image/jpeg'],
  ['android', 'content://media/video/8', 'video', '8.mp4', 'video/mp4'],
  ['ios', 'file:///camera/clip.MOV', 'video', 'clip.MOV', 'video/quicktime'],
])('on %s, %s (%s) is sent as %s, %s', (platform, path, type, name, mimetype) => {
  const spy = vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform)
  expect([$file.getFileName(path, type), $file.getMimetype(type)]).toEqual([name, mimetype])
  spy.mockRestore()
})

it('uploads a copy of the fields and reports the progress', async () => {
  const site = mockSite()
  headers.token = 'sample-token'
  onTestFinished(() => void (headers.token = ''))
  const texts: unknown[] = []
  const stop = transferText.add(text => texts.push(text))
  const fields = Object.freeze({ sTitle: '', aUploads: [{ id: 1 }], sNone: undefined })
  site.next('photo/upload', { reply: { iPhotoId: 4 } })
  const before = getDataVersion()

  expect(await $http2.upload('photo/upload', 'file:///photo.jpg', fields)).toEqual({ iPhotoId: 4 })
  expect(getDataVersion()).toBeGreaterThan(before)
  expect(site.asked('photo/upload')).toEqual([{ token: 'sample-token', sTitle: 'photo.jpg', aUploads: '[{"id":1}]' }])
  expect(site.calls[0]!.files).toMatchObject([{ field: 'image', name: 'photo.jpg', type: 'image/jpeg' }])
  site.next('photo/upload', 'lose')
  await expect($http2.upload('photo/upload', 'file:///photo.jpg')).rejects.toMatchObject({ status: 0 })
  site.next('photo/upload', 'slow')
  const slow = $http2.upload('photo/upload', 'file:///photo.jpg')
  await expect.poll(() => site.asked('photo/upload')).toHaveLength(3)
  cancelTransfers()
  await expect(slow).rejects.toThrow(Cancelled)

  const steps = ['Uploading 0%, please wait ...', 'Uploading 33%, please wait ...']
  expect(texts).toEqual([...steps, ...steps, ...steps])
  await expect.poll(() => texts.at(-1)).toBeUndefined()
  stop()
})

it.each([
  [502, '<h1>Bad Gateway</h1>'],
  [200, '<b>Fatal error</b>'],
  [200, '{"iGoalId":7,"sTi'],
  [200, ''],
])('counts a response with the status %i and the text %j as failed', async (status, text) => {
  const site = mockSite()
  for (const api of ['goal/addGoal', 'core/allows']) site.next(api, { status, text })
  await expect($http2.post('goal/addGoal', {})).rejects.toMatchObject({ status })
  await expect($http2.get('core/allows', {}, { cache: false })).rejects.toMatchObject({ status })
})

const warning = '<br />\n<b>Warning</b>:  Undefined variable $a in <b>/site/a.php</b> on line <b>5</b><br />\n'

it('reads a response that begins with warnings of the server', async () => {
  mockSite().next('goal/addGoal', { status: 200, text: warning + warning + '{"iGoalId":7}' })
  expect(await $http2.post('goal/addGoal', {})).toEqual({ iGoalId: 7 })
})

const sentence = 'It\u2019s "free" \\o/\n'
const appleFault = 'The data couldn’t be read because it isn’t in the correct format.'

// What phones make of a response that is marked as JSON. On Android, a string keeps its escapes.
it.each([
  ['android', JSON.stringify('It\\u2019s \\"free\\" \\\\o\\/\\n'), sentence],
  ['android', '{"a":"It’s"}', { a: 'It’s' }],
  ['android', 'true', true],
  ['android', JSON.stringify('{"a":1,"b'), undefined],
  ['android', JSON.stringify('<b class="red">Fatal error</b>'), undefined],
  ['android', JSON.stringify(`${warning}{"a":1}`), { a: 1 }],
  ['ios', JSON.stringify(sentence), sentence],
  ['ios', JSON.stringify(appleFault), undefined],
  ['web', JSON.stringify(sentence), sentence],
])('on %s, reads %s', async (platform, text, read) => {
  const spy = vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(platform)
  vi.stubGlobal('fetch', async () => new Response(text, { headers: { 'Content-Type': 'application/json' } }))
  const answer = await $http2.post('goal/privacyPolicy', {}, { kind: 'load' }).catch(() => undefined)
  expect(answer).toEqual(read)
  vi.unstubAllGlobals()
  spy.mockRestore()
})

it('gives up a load after half a minute without a response, and a change after two minutes', async () => {
  vi.useFakeTimers()
  // A request that never ends: on phones a POST goes on after `abort`.
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  const ends: string[] = []
  const ask = (name: string, settings: HttpSettings) =>
    $http2.post('photo/formadd', {}, settings).catch(({ status }) => void ends.push(`${name} ${status}`))
  const screen = new AbortController()
  void ask('load', { kind: 'load' })
  void ask('action', {})
  void ask('closed', { kind: 'load', signal: screen.signal })
  screen.abort()
  await vi.advanceTimersByTimeAsync(29_000)
  expect(ends).toEqual(['closed 0'])
  await vi.advanceTimersByTimeAsync(90_000)
  expect(ends).toEqual(['closed 0', 'load 0'])
  await vi.advanceTimersByTimeAsync(2_000)
  expect(ends).toEqual(['closed 0', 'load 0', 'action 0'])
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('repeats a pending load, but no change, when the phone leaves a broken Wi-Fi', async () => {
  const site = mockSite()
  onTestFinished(() => void (device.network = undefined))
  device.network = 'wifi'
  await nextTick()
  for (const api of ['core/allows', 'goal/addGoal']) site.next(api, { reply: new Promise(() => {}) })
  const load = $http2.get('core/allows', {}, { cache: false })
  void $http2.post('goal/addGoal', {})
  device.network = 'cellular'
  expect(await load).toBeTruthy()
  expect(site.asked('goal/addGoal')).toHaveLength(1)
  // The first request ends. Otherwise a few of them would keep the app from sending others.
  expect(vi.mocked(fetch).mock.calls[0]![1]!.signal!.aborted).toBe(true)
})

it('still gets a response if the network is gone for a moment', async () => {
  const site = mockSite()
  onTestFinished(() => void (device.network = undefined))
  device.network = 'wifi'
  await nextTick()
  site.next('core/allows', 'slow')
  const load = $http2.get('core/allows', {}, { cache: false })
  site.always = 'lose'
  device.network = ''
  expect(await load).toBeTruthy()
})

it('caches successful responses for 30 seconds, until the member changes something or signs out', async () => {
  const site = mockSite()
  vi.useFakeTimers()
  emptyReplyCache()
  const asks = async (data = {}, settings = {}) => {
    const before = site.asked('core/allows').length
    await $http2.get('core/allows', data, settings).catch(() => {})
    return site.asked('core/allows').length > before
  }
  site.next('core/allows', 'refuse')
  expect(await asks()).toBe(true)
  expect(await asks()).toBe(true)
  expect(await asks()).toBe(false)
  expect(await asks({ iPage: 2 })).toBe(true)
  expect(await asks({}, { cache: false })).toBe(true)
  await asks()
  expect(await asks({}, { kind: 'background' })).toBe(true)
  await $http2.post('notification/update', {}, { kind: 'background' })
  expect(await asks()).toBe(false)

  await asks()
  vi.advanceTimersByTime(29_000)
  expect(await asks()).toBe(false)
  vi.advanceTimersByTime(1_000)
  expect(await asks()).toBe(true)
  // If the phone's clock was set back, the age of a response is unknown, so the cache isn't used.
  vi.setSystemTime(Date.now() - 3_600_000)
  expect(await asks()).toBe(true)

  // A response isn't cached if something was changed since its request.
  emptyReplyCache()
  const early = $http2.get('core/allows')
  void $http2.post('notification/update')
  await early
  expect(await asks()).toBe(true)

  const changes = [() => $http2.post('notification/update'), () => startSession({ iUserId: 1, token: 'sample-token' })]
  for (const change of changes) {
    await asks()
    expect(await asks()).toBe(false)
    await change()
    expect(await asks()).toBe(true)
  }

  vi.useRealTimers()
})
