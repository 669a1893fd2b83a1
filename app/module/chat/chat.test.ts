import { effectScope, nextTick } from 'vue'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import type { Site, SiteSocket } from '../../../site/site'
import { useDialogs, useSite } from '../../../site/testing'
import { $coreSettings } from '@/global/session/core-settings'
import { $modal } from '@/global/dialog/modal'
import { $http2 } from '@/global/request/http2'
import { forgetSession, startSession } from '@/global/session/session'
import { type ChatName, getClient, startChat } from './client/clients'
import { Chats } from './list/chats'
import { sortRule } from './list/chat-list'
import { ChatPartner } from './list/partner'
import { MessageList } from './thread/message-list'
import { ChatMessage, getStart } from './thread/message'
import { ConversationPage } from './vtchat/conversation-page'
import { History } from './vtchat/history'
import { VtchatMessageList } from './vtchat/message-list'

vi.mock(import('@/global/device/camera'), async load => ({
  ...(await load()),
  toDataUrl: async () => 'data:image/jpeg;base64,AA==',
}))

let site: Site
beforeEach(() => {
  vi.useFakeTimers()
  site = useSite()
  startSession({ iUserId: 1, token: 'sample-token' })
  return () => {
    forgetSession()
    vi.useRealTimers()
  }
})

/** Its screen is open as long as the test. */
function open<T>(make: () => T): T {
  const screen = effectScope()
  onTestFinished(() => screen.stop())
  return screen.run(make)!
}

it.each<[ChatName, string, string]>([
  ['chat', 'Dan offline, alice online, Cleo online, bob offline!, Eve', 'bob Cleo alice Dan Eve'],
  ['cometchat', 'Ann busy, Zed available, Bob away, Cy, Dee invisible!', 'Dee Zed Bob Ann Cy'],
  ['vtchat', 'dan offline, Bob available, Carl available, ann busy, Eve!, al available', 'Eve al Bob Carl ann dan'],
  // What the chat doesn't know is neither before nor behind anything.
  ['vtchat', 'Bob offline, ann online', 'ann Bob'],
  ['cometchat', 'bob available, Ann online', 'Ann bob'],
])('%s lists %s as %s', (name, sketch, order) => {
  const client = getClient(name)
  const partners = sketch.split(', ').map((text, i) => {
    const [title, status] = text.replace('!', '').split(' ')
    if (text.endsWith('!')) client.setUnread(String(i + 1))
    const isOther = name === 'vtchat'
    return ChatPartner.from(
      isOther ? { user_id: i + 1, full_name: title, status } : { iItemId: i + 1, sFullName: title, sStatus: status },
    )
  })
  const sorted = partners.sort(sortRule(client)).map(partner => partner.getTitle())
  expect(sorted.join(' ')).toBe(order)
})

it.each([
  ['5 10:00, 5 10:02, 5 10:06', '5 10:00 + 5 10:02 / 5 10:06'],
  ['5 10:00, 5 10:03', '5 10:00 + 5 10:03'],
  ['5 23:59, 5 24:01', '5 23:59 | 5 24:01'],
  ['1 10:00, 5 10:00', '1 10:00 | 5 10:00'],
  ['1 10:00, 1 0 sending, 1 0 sending', '1 10:00 | 1 0 sending + 1 0 sending'],
  ['1 0 error, 1 0 error, 1 10:00', '1 0 error | 1 0 error | 1 10:00'],
])('groups %s as %s', (sketch, groups) => {
  const messages = sketch.split(', ').map(text => {
    const [iSenderId, time, sStatus] = text.split(' ')
    const [hour, minute] = time!.split(':').map(Number)
    return ChatMessage.from({
      iSenderId,
      iTimestamp: hour && new Date(2026, 2, 7, hour, minute).getTime() / 1000,
      sStatus,
    })
  })
  const signs = { group: ' | ', cluster: ' / ', next: ' + ' }
  const drawn = messages.map(
    (message, i) => signs[getStart(message, messages[i - 1]) ?? 'next'] + sketch.split(', ')[i],
  )
  expect(drawn.join('').slice(3)).toBe(groups)
})

it('asks for news only where somebody hears of them, takes each once, and leaves what is kept alone', async () => {
  const vibrate = vi.spyOn($modal, 'vibrate').mockReturnValue()
  $coreSettings.set({ chat_module: 'chat' })
  const client = startChat('chat')!
  const thread = open(() => new MessageList(client, 2))
  await thread.loadMore()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(site.asked('chat/ping')).toEqual([])

  client.setMuteNotification(false)
  await $http2.get('core/allows')
  const asked = site.asked('core/allows').length
  const message = (iMessageId: number, iSenderId: number) => ({ iMessageId, iSenderId, sMessage: 'Hi', iTimestamp: 9 })
  site.next('chat/ping', 'lose')
  const aNewMessages = [message(9001, 2), message(9002, 3), message(9003, 1), message(9004, 3)]
  site.next('chat/ping', { reply: { iLastTimeStamp: 9e9, aNewMessages } })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(client.unreadIds).toEqual([2, 3])
  client.removeUnread('3')
  site.next('chat/ping', { reply: { iLastTimeStamp: 9e9, aNewMessages } })
  await vi.advanceTimersByTimeAsync(10_000)

  const data = { iGetNewMessages: 1, user_id: 1 }
  expect(site.asked('chat/ping')).toEqual([null, null, 9e9, 9e9].map(iLastTimeStamp => ({ ...data, iLastTimeStamp })))
  expect(client.unreadIds).toEqual([2])
  expect(localStorage.getItem('chatUnreadIds')).toBe('[2]')
  expect(vibrate).toHaveBeenCalledOnce()
  expect(thread.items.filter(({ iMessageId }) => Number(iMessageId) > 9000)).toHaveLength(1)
  await $http2.get('core/allows')
  expect(site.asked('core/allows')).toHaveLength(asked)
})

it('finds the message that an answer is about, whatever has come meanwhile', async () => {
  const { alert } = useDialogs()
  const screen = effectScope()
  const client = getClient('chat')
  const thread = screen.run(() => new MessageList(client, 2))!
  await thread.loadMore()
  site.next('chat/sendmessage', 'slow')
  const sending = thread.onSendMessage('<3 & more')
  site.next('chat/sendmessage', 'refuse')
  const losing = thread.onSendMessage('Lost')
  await thread.refresh()
  // The second must not overtake the first.
  expect(site.asked('chat/sendmessage')).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1500)
  await Promise.all([sending, losing])
  expect(thread.items.slice(-2).map(item => [item.getBody(), item.sStatus])).toEqual([
    ['&lt;3 &amp; more', ''],
    ['Lost', 'error'],
  ])
  const ids = thread.items.flatMap(item => item.getId() ?? [])
  expect(new Set(ids).size).toBe(ids.length)

  // Once nobody sees it there, it shows in the conversation as it's open now, or comes back to whoever wrote it.
  site.next('chat/sendmessage', 'slow')
  const late = thread.onSendMessage('Back in a minute')
  site.next('chat/sendmessage', 'lose')
  const last = thread.onSendMessage('Are you there?')
  screen.stop()
  const next = open(() => new MessageList(client, 2))
  await next.loadMore()
  await vi.advanceTimersByTimeAsync(1500)
  await late
  expect(next.items.at(-1)!.getBody()).toBe('Back in a minute')
  await last
  expect(client.drafts).toEqual({ 2: 'Are you there?\nLost' })
  expect(alert).toHaveBeenCalledWith('Message was not delivered')
})

it('takes back a text that has arrived, though its answer got lost', async () => {
  useDialogs()
  const client = getClient('chat')
  const screen = effectScope()
  const thread = screen.run(() => new MessageList(client, 2))!
  await thread.loadMore()
  for (const text of ['OK', 'Never mind']) await thread.onSendMessage(text)
  // The site has only the first of them.
  const arrived = { iMessageId: 99999, iSenderId: 1, iTimestamp: 9 }
  for (const text of ['At <b>8</b>', 'OK']) {
    site.next('chat/sendmessage', { reply: {} })
    await thread.onSendMessage(text)
  }
  screen.stop()
  expect(client.drafts[2]).toBe('At <b>8</b>\nOK')
  client.setDraft(2, client.drafts[2] + '\nBye')
  site.next('chat/getmessages', { reply: [{ ...arrived, sMessage: 'At &lt;b&gt;8&lt;/b&gt;' }] })
  await open(() => new MessageList(client, 2)).loadMore()
  expect(client.drafts[2]).toBe('OK\nBye')
})

it('puts what is written before the first page has come behind it, and takes what was read for no news', async () => {
  $coreSettings.set({ chat_module: 'chat' })
  const client = startChat('chat')!
  client.setMuteNotification(false)
  const screen = effectScope()
  const thread = screen.run(() => new MessageList(client, 2))!
  const read = { iMessageId: 9001, iSenderId: 2, sMessage: 'Are you up?', iTimestamp: 9 }
  site.next('chat/getmessages', { reply: [read] })
  const loading = thread.loadMore()
  site.next('chat/sendmessage', 'refuse')
  await Promise.all([thread.onSendMessage('Since five'), thread.onSendMessage('And you?'), loading])
  expect(thread.items.map(item => item.getBody())).toEqual(['Are you up?', 'Since five', 'And you?'])
  screen.stop()
  site.next('chat/ping', {
    reply: { iLastTimeStamp: 9, aNewMessages: [read, { ...read, iMessageId: 9002, iSenderId: 3 }] },
  })
  await vi.advanceTimersByTimeAsync(5000)
  expect(client.unreadIds).toEqual([3])
})

it('counts nobody who has written and is no partner any more', async () => {
  const client = getClient('chat')
  for (const id of [3, 999]) client.setUnread(id)
  const vm = open(() => new Chats(client, '999'))
  await vm.list.loadMore()
  await nextTick()
  expect(client.unreadIds).toEqual([3])
})

it('keeps the status that the member has chosen while an older answer is on its way', async () => {
  const client = getClient('vtchat')
  const older = new Promise(done => setTimeout(() => done({ iIsGoOnline: 0 }), 1000))
  site.next('vtchat/pingStatus', { reply: older })
  const asking = client.updateStatus()
  await client.changeStatus('1')
  await vi.advanceTimersByTimeAsync(1000)
  await asking
  expect(client.status).toBe('1')
})

it('puts what is said meanwhile behind the old messages', async () => {
  const client = getClient('vtchat')
  const history = open(() => new History(client, '2'))
  const loading = history.loadMore()
  client.arrived.emit([{ iMessageId: 9001, iSenderId: 2, iReceiverId: 1, sText: 'Just now' }])
  await loading
  expect(history.items.length).toBeGreaterThan(2)
  expect(history.items.at(-1)!.getBody()).toBe('Just now')
})

it('names everybody whose conversation is opened, however quickly', async () => {
  const opened = ['2', '3'].map(id => open(() => new ConversationPage(id)))
  await expect.poll(() => opened.map(({ partner }) => partner.getTitle())).toEqual(['Ana Prado', 'Marco Bellini'])
})

/** Joins the app's sockets to the site, without a network between them. */
function useSockets() {
  class Line {
    static all: Line[] = []
    onopen?: (event: object) => void
    onmessage?: (event: object) => void
    onclose?: (event: object) => void
    isDead = false
    readonly end = {
      // Everything arrives twice.
      send: (data: string) => [1, 2].forEach(() => this.isDead || this.onmessage?.({ data })),
      close: () => {},
    } as unknown as SiteSocket

    constructor(readonly address: string) {
      Line.all.push(this)
      setTimeout(() => {
        site.connect(this.end)
        this.onopen?.({})
      })
    }
    send(data: string) {
      if (!this.isDead) this.end.onmessage!({ data } as never)
    }
    close() {
      this.end.onclose?.({} as never)
      setTimeout(() => this.onclose?.({}), 7000)
    }
  }
  vi.stubGlobal('WebSocket', Line)
  return Line.all
}

it('loses nothing and shows nothing twice when its line to the server breaks', async () => {
  const { alert } = useDialogs()
  const lines = useSockets()
  const client = getClient('vtchat')
  site.next('vtchat/getConfig', 'refuse')
  startChat('vtchat')
  await vi.advanceTimersByTimeAsync(5000)
  const thread = open(() => new VtchatMessageList(client, '2'))
  await thread.loadMore()
  const count = thread.items.length
  const write = (text: string) => {
    site.connect(ana)
    ana.onmessage!({
      data: JSON.stringify({
        action: 'sendMessageAsText',
        data: { iReceiverId: '1', sUserIdHash: 'member-2', sText: text },
      }),
    } as never)
  }
  const ana = { send: () => {}, close: () => {} } as unknown as SiteSocket
  expect(lines).toEqual([])
  expect(client.sendText('2', 'Too early')).toBe(false)
  await vi.advanceTimersByTimeAsync(5001)
  expect(lines.map(({ address }) => address)).toEqual(['ws://127.0.0.1:9009/chat'])
  expect(site.frames[0]).toEqual({ action: 'authConnectionWithPlatform', data: { sUserIdHash: 'member-1' } })

  write('One')
  client.sendText('2', 'Two')
  lines[0]!.isDead = true
  client.sendText('2', 'Three')
  write('Four')
  lines[0]!.onclose!({})
  expect(client.drafts).toEqual({ 2: 'Three' })
  expect(alert).toHaveBeenCalledWith('Message was not delivered')
  expect(client.isConnected()).toBe(false)
  void client.sendPhotos('2', ['blob:photo'])
  await vi.advanceTimersByTimeAsync(5001)
  write('Five')
  const getTexts = () => thread.items.slice(count).map(message => message.getBody())
  expect(getTexts()).toEqual(['One', 'Two', 'Four', 'Five'])

  // What the first one says at last changes nothing.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(lines).toHaveLength(2)
  expect(client.isConnected()).toBe(true)
  // It has waited for the line.
  expect(site.frames.at(-1)).toMatchObject({ action: 'sendMessageWithFiles', data: { iReceiverId: '2' } })
  expect(client.unreadIds).toEqual([2])

  // What comes while the thread is read again stays, and rubbish is nobody's message.
  site.next('vtchat/threadInfo', { reply: { aMessages: [] } })
  const reading = thread.refresh()
  write('Six')
  for (const data of ['null', '{', '{"action":"echo","method":"sendMessageAsTextRes","data":"?"}'])
    lines[1]!.onmessage!({ data })
  await reading
  expect(getTexts().at(-1)).toBe('Six')
  expect(client.unreadIds).toEqual([2])

  // A line may look open and be dead. Whoever has left the conversation doesn't see the text return.
  open(() => client.setCurrent('2'))
  alert.mockClear()
  client.setDraft('2', '')
  lines[1]!.isDead = true
  client.sendText('2', 'Seven')
  await vi.advanceTimersByTimeAsync(15_000)
  expect(alert).not.toHaveBeenCalled()
  expect(client.drafts).toEqual({ 2: 'Seven' })
  expect(client.isConnected()).toBe(false)
  await vi.advanceTimersByTimeAsync(5001)
  expect(client.isConnected()).toBe(true)
  forgetSession()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(lines).toHaveLength(3)
  expect(localStorage.getItem('vtchatUnreadIds')).toBeNull()
})
