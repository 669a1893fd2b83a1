import { effectScope } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { screenOutdated } from '@/global/request/changes'
import { startSession } from '@/global/session/session'
import { forgetSession } from '@/global/visit/end-session'
import { User } from '@/module/user/user'
import { EditPost } from './edit-post'
import { toMentionText } from './mention-text'

it('restores a text that was changed before the session ended, but not the audience that the post had then', async () => {
  const site = mockSite()
  mockDialogs()
  const loadWith = (audience: object) =>
    site.next('feed/view', { change: post => ({ ...(post as object), aCanView: [audience] }) })
  const open = async (audience: object) => {
    startSession({ token: site.signIn(site.me), iUserId: 1 })
    loadWith(audience)
    const scope = effectScope()
    const vm = scope.run(() => new EditPost('293'))!
    await expect.poll(() => vm.isReady).toBe(true)
    await Promise.resolve()
    return { vm, scope }
  }
  const { vm, scope } = await open({ type: 'general', id: 1, label: 'Friends' })
  vm.onWrite(toMentionText('Hello'))
  forgetSession()
  scope.stop()

  const onlyMe = { type: 'general', id: 2, label: 'Only me' }
  const { vm: next } = await open(onlyMe)
  loadWith(onlyMe)
  vi.spyOn(next, 'goBack').mockReturnValue()
  await next.onSave()
  expect(site.asked('feed/edit_post')).toMatchObject([{ sContent: 'Hello', SPRI_GE: [2] }])
})

it('sends two changes of one post in the order in which they were saved', async () => {
  const site = mockSite()
  mockDialogs()
  let answer = () => {}
  site.next('feed/edit_post', { change: () => new Promise<void>(done => (answer = done)) })
  const open = async (text: string) => {
    const vm = new EditPost('293')
    vi.spyOn(vm, 'goBack').mockReturnValue()
    await expect.poll(() => vm.isReady).toBe(true)
    vm.onWrite(toMentionText(text))
    // The post isn't loaded again before it's saved. Otherwise the first change would be in conflict with the second one.
    site.next('feed/view', 'lose')
    return vm
  }
  const saved = [(await open('One')).onSave(), (await open('Two')).onSave()]
  await new Promise(done => setTimeout(done, 50))
  expect(site.asked('feed/edit_post')).toHaveLength(1)
  answer()
  await Promise.all(saved)
  expect(site.asked('feed/edit_post').map(({ sContent }) => sContent)).toEqual(['One', 'Two'])
})

it('keeps the audience that was chosen on the phone while the text was changed on the tablet', async () => {
  const site = mockSite()
  mockDialogs()
  const [phone, tablet] = [new EditPost('293'), new EditPost('293')]
  await expect.poll(() => phone.isReady && tablet.isReady).toBe(true)
  const onlyMe = { type: 'general', id: 2, label: 'Only me' }
  phone.privacyList = [onlyMe]
  tablet.onWrite(toMentionText('Hello'))
  for (const vm of [phone, tablet]) {
    vi.spyOn(vm, 'goBack').mockReturnValue()
    await vm.onSave()
  }
  expect(site.asked('feed/edit_post')[1]).toMatchObject({ sContent: 'Hello', SPRI_GE: [2] })
})

it('saves another tagged friend at once if the site sends new addresses of their pictures with each load', async () => {
  const site = mockSite()
  mockDialogs()
  for (const img of ['/ana.png?key=1', '/ana.png?key=2'])
    site.next('feed/view', { change: post => ({ ...(post as object), aTagFriends: [{ id: 2, title: 'Ana', img }] }) })
  const vm = new EditPost('293')
  vi.spyOn(vm, 'goBack').mockReturnValue()
  await expect.poll(() => vm.isReady).toBe(true)
  vm.tagFriendsList = [...vm.tagFriendsList, User.from({ iUserId: 7 })]
  await vm.onSave()
  expect(site.asked('feed/edit_post')).toMatchObject([{ friendValues: [2, 7] }])
})

it('keeps the old text if the member restores it while nobody knows whether the site has saved the new one', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new EditPost('293')
  await expect.poll(() => vm.isReady).toBe(true)
  const before = vm.statusText
  vm.onWrite(toMentionText('Hello'))
  site.next('feed/edit_post', { change: () => undefined })
  await vm.onSave()
  vm.onWrite(before)
  screenOutdated.emit()
  await new Promise(done => setTimeout(done, 50))
  expect(vm.statusText).toEqual(before)
})

it('keeps what the member types while the post is reloading', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new EditPost('293')
  await expect.poll(() => vm.isReady).toBe(true)
  let answer = () => {}
  const answered = new Promise<void>(done => (answer = done))
  site.always = { change: reply => answered.then(() => reply) }
  site.next('feed/edit_post', 'lose')
  await vm.onSave()
  await new Promise(done => setTimeout(done, 50))
  vm.onWrite(toMentionText('Hello'))
  answer()
  await new Promise(done => setTimeout(done, 50))
  expect(vm.statusText.text).toBe('Hello')
})

it('keeps the emoticons, and shows no alert, if they fail to load again in the background', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const reply = { iActionId: 293, sContent: 'Hello' }
  site.next('feed/view', { reply })
  site.next('feed/view', { reply })
  const vm = new EditPost('293')
  await expect.poll(() => vm.isReady).toBe(true)
  const { aEmoticons } = vm
  site.next('feed/emoticons', 'lose')
  await vm['loader']!.reloadIfOutdated(true)
  expect(site.asked('feed/emoticons')).toHaveLength(2)
  expect(alert).not.toHaveBeenCalled()
  expect(vm.aEmoticons).toEqual(aEmoticons)
})

it('says only once that a post could not be loaded, although the app tries again by itself', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  site.always = 'lose'
  const vm = new EditPost('293')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(site.asked('feed/view')).toHaveLength(3)
  expect(alert).toHaveBeenCalledOnce()
  void vm.load()
  await vi.advanceTimersByTimeAsync(1000)
  expect(alert).toHaveBeenCalledTimes(2)
})
