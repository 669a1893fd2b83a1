import { effectScope, nextTick } from 'vue'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { chatsOf } from '../../../site/content/chats'
import type { Site, SiteSocket } from '../../../site/site'
import { mockSite, restart } from '../../../site/testing'
import type { ChatName } from './client/clients'
import type { ChatThread } from './thread/chat-thread'
import type { ChatMessage } from './thread/message'

vi.mock(import('@/global/file/camera'), async load => ({
  ...(await load()),
  async toDataUrl(path) {
    if (path === 'blob:broken') throw new Error('This photo is broken')
    return 'data:image/jpeg;base64,AA=='
  },
}))

const loadApp = (iUserId = 1) => restart(() => import('./testing'), iUserId)
let app: Awaited<ReturnType<typeof loadApp>>
let site: Site
beforeEach(async () => {
  vi.useFakeTimers()
  localStorage.clear()
  site = mockSite()
  app = await loadApp()
  return () => void vi.useRealTimers()
})

/** Runs code that belongs to a screen, which stays open until the test ends. */
function open<T>(make: () => T): T {
  const screen = effectScope()
  onTestFinished(() => screen.stop())
  return screen.run(make)!
}

/** Ends the app as the phone would do, and starts it again with what is stored now. */
async function restartApp(iUserId = 1) {
  const chat_module = app.$coreSettings.get('chat_module')
  app = await loadApp(iUserId)
  app.$coreSettings.set({ chat_module })
}

it.each<[ChatName, string, string]>([
  ['chat', 'Dan offline, alice online, Cleo online, bob offline!, Eve', 'bob Cleo alice Dan Eve'],
  ['cometchat', 'Ann busy, Zed available, Bob away, Cy, Dee invisible!', 'Dee Zed Bob Ann Cy'],
  ['vtchat', 'dan offline, Bob available, Carl available, ann busy, Eve!, al available', 'Eve al Bob Carl ann dan'],
  // A status that the chat doesn't know doesn't change the order.
  ['vtchat', 'Bob offline, ann online', 'ann Bob'],
  ['cometchat', 'bob available, Ann online', 'Ann bob'],
])('%s sorts the partners %s as %s', (name, sketch, order) => {
  const client = app.getClient(name)
  const partners = sketch.split(', ').map((text, i) => {
    const [title, status] = text.replace('!', '').split(' ')
    if (text.endsWith('!')) client.setUnread(String(i + 1))
    const isOther = name === 'vtchat'
    return app.ChatPartner.from(
      isOther ? { user_id: i + 1, full_name: title, status } : { iItemId: i + 1, sFullName: title, sStatus: status },
    )
  })
  const sorted = app.sortPartners(partners, client).map(partner => partner.getTitle())
  expect(sorted.join(' ')).toBe(order)
})

it.each([
  ['5 10:00, 5 10:02, 5 10:06', '5 10:00 + 5 10:02 / 5 10:06'],
  ['5 10:00, 5 10:03', '5 10:00 + 5 10:03'],
  ['5 23:59, 5 24:01', '5 23:59 | 5 24:01'],
  ['1 10:00, 5 10:00', '1 10:00 | 5 10:00'],
  ['1 10:00, 1 0 sending, 1 0 sending', '1 10:00 | 1 0 sending + 1 0 sending'],
  ['1 0 error, 1 0 error, 1 10:00', '1 0 error | 1 0 error | 1 10:00'],
])('groups the messages %s as %s', (sketch, groups) => {
  const messages = sketch.split(', ').map(text => {
    const [iSenderId, time, status] = text.split(' ')
    const [hour, minute] = time!.split(':').map(Number)
    return app.ChatMessage.from({
      iSenderId,
      iTimestamp: hour && new Date(2026, 2, 7, hour, minute).getTime() / 1000,
      unsent: status && { status },
    })
  })
  const signs = { group: ' | ', cluster: ' / ', next: ' + ' }
  const drawn = messages.map(
    (message, i) => signs[app.findBlockStart(message, messages[i - 1]) ?? 'next'] + sketch.split(', ')[i],
  )
  expect(drawn.join('').slice(3)).toBe(groups)
})

it('sends pings only while new messages are announced, and handles a message once that two pings report', async () => {
  const vibrate = vi.spyOn(app.$modal, 'vibrate').mockReturnValue()
  app.$coreSettings.set({ chat_module: 'chat' })
  const client = app.startChat('chat')!
  const thread = open(() => new app.ChatThread(client, 2, app.ChatMessage))
  await thread.loadMore()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(site.asked('chat/ping')).toEqual([])

  client.setMuteNotification(false)
  await app.$http2.get('core/allows')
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
  await app.$http2.get('core/allows')
  expect(site.asked('core/allows')).toHaveLength(asked)
})

it.each(['chat', 'cometchat'] as const)(
  'shows all messages in "%s", whether a ping or a page brings them first',
  async kind => {
    const { write, between } = chatsOf(site)
    const talk = () => {
      for (let i = 0; i < 15; i++) for (const from of [1, 2]) write({ from, to: 3 - from, text: `${from} says ${i}` })
    }
    talk()
    app.$coreSettings.set({ chat_module: kind })
    const client = app.startChat(kind)!
    client.setMuteNotification(false)
    const thread = open(() => new app.ChatThread(client, 2, app.ChatMessage))
    await thread.loadMore()
    // The first ping returns messages that are older than the first page, and none of the member's own.
    await vi.advanceTimersByTimeAsync(10_000)
    talk()
    await vi.advanceTimersByTimeAsync(10_000)
    const said = between(1, 2).filter(({ kind }) => kind !== 'sticker')
    const getIds = () => thread.items.map(item => item.getId())
    expect(getIds()).toEqual(said.map(({ id }) => id).slice(-thread.items.length))
    for (let pages = 0; pages < 12; pages++) await thread.refresh()
    expect(getIds()).toEqual(said.map(({ id }) => id))
  },
)

const getRows = ({ items }: ChatThread<ChatMessage>) => items.map(item => [item.getBody(), item.getStatus()])

it('sends messages one after the other, and shows which are sent, delivered and refused', async () => {
  const client = app.getClient('chat')
  const thread = open(() => new app.ChatThread(client, 2, app.ChatMessage))
  await thread.loadMore()
  site.next('chat/sendmessage', 'slow')
  client.sendText(2, '<3 & more')
  site.next('chat/sendmessage', 'refuse')
  client.sendText(2, 'Refused')
  await thread.refresh()
  // The second must not overtake the first.
  expect(site.asked('chat/sendmessage')).toHaveLength(1)
  expect(getRows(thread).slice(-2)).toEqual([
    ['&lt;3 &amp; more', 'sending'],
    ['Refused', 'sending'],
  ])
  await vi.advanceTimersByTimeAsync(1500)
  expect(getRows(thread).slice(-2)).toEqual([
    ['&lt;3 &amp; more', ''],
    ['Refused', 'error'],
  ])

  // A response that takes too long may have got lost.
  site.next('chat/sendmessage', { reply: new Promise(() => {}) })
  for (const text of ['Hangs', 'Goes on']) client.sendText(2, text)
  await vi.advanceTimersByTimeAsync(119_000)
  expect(getRows(thread).slice(-3)).toEqual([
    ['Refused', 'error'],
    ['Hangs', 'sending'],
    ['Goes on', 'sending'],
  ])
  await vi.advanceTimersByTimeAsync(7000)
  void client.retry(thread.items.at(-1)!.unsent!)
  await client.moveToDraft(thread.items.at(-2)!.unsent!)
  await vi.advanceTimersByTimeAsync(0)
  expect(getRows(thread).slice(-2)).toEqual([
    ['Goes on', ''],
    ['Hangs', ''],
  ])
  expect(client.useDraft(2).entered.text).toBe('Refused')

  // The response to a sent message may be empty.
  site.next('chat/sendmessage', { change: () => [] })
  client.sendText(2, 'Taken')
  await vi.advanceTimersByTimeAsync(0)
  expect(getRows(thread).slice(-2)).toEqual([
    ['Hangs', ''],
    ['Taken', ''],
  ])
  expect(thread.items.at(-1)!.getId()).toBeDefined()
})

it.each([
  ['the site has accepted with an empty response', [], 'refuse'],
  ['has arrived although its response was lost', undefined, 'lose'],
] as const)(
  'never shows a message as undelivered that %s, even if the conversation can not be loaded',
  async (_, reply, fault) => {
    const { toast } = app.mockDialogs()
    const client = app.getClient('chat')
    await client.loadNewMessages(2)
    site.next('chat/sendmessage', { change: () => reply })
    for (let i = 0; i < 3; i++) site.next('chat/getmessages', fault)
    client.sendText(2, 'Taken')
    await vi.advanceTimersByTimeAsync(0)
    site.always = 'lose'
    await vi.advanceTimersByTimeAsync(60_000)
    site.always = undefined
    await vi.advanceTimersByTimeAsync(60_000)
    expect(client.outbox.all).toEqual([])
    expect(toast).not.toHaveBeenCalled()
  },
)

it('sends a message once, even if the site refuses to show the conversation', async () => {
  const client = app.getClient('chat')
  for (let i = 0; i < 9; i++) site.next('chat/getmessages', 'refuse')
  site.next('chat/sendmessage', loseAnswer)
  for (const text of ['Hello', 'Are you there?']) client.sendText(2, text)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(site.asked('chat/sendmessage').map(({ sMessage }) => sMessage)).toEqual(['Hello', 'Are you there?'])
  expect(client.outbox.all).toEqual([])
})

it('can send a lost message again if the site refuses to show the conversation', async () => {
  const client = app.getClient('chat')
  for (let i = 0; i < 99; i++) site.next('chat/getmessages', 'refuse')
  site.next('chat/sendmessage', 'lose')
  client.sendText(2, 'Hello')
  await vi.advanceTimersByTimeAsync(600_000)
  void client.retry(client.outbox.all[0]!)
  await vi.advanceTimersByTimeAsync(0)
  expect(client.outbox.all).toEqual([])
  expect(site.asked('chat/sendmessage')).toHaveLength(2)
})

it('sends the next message as soon as the conversation shows the one before, without waiting for its response', async () => {
  const client = app.getClient('chat')
  await client.loadNewMessages(2)
  site.next('chat/sendmessage', { change: () => new Promise(() => {}) })
  for (const text of ['One', 'Two']) client.sendText(2, text)
  await vi.advanceTimersByTimeAsync(0)
  site.next('chat/getmessages', { change: page => page })
  for (let i = 0; i < 9; i++) site.next('chat/getmessages', 'lose')
  await client.loadNewMessages(2)
  await vi.advanceTimersByTimeAsync(0)
  expect(site.asked('chat/sendmessage')).toHaveLength(2)
})

it('sends messages that were written offline once there is a connection, in their order', async () => {
  const client = app.getClient('chat')
  await open(() => new app.ChatThread(client, 2, app.ChatMessage)).loadMore()
  app.device.isOnline = false
  const texts = ['I', 'am', 'late']
  for (const text of texts) client.sendText(2, text)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(site.asked('chat/sendmessage')).toEqual([])
  app.device.isOnline = true
  await vi.advanceTimersByTimeAsync(0)
  expect(site.asked('chat/sendmessage').map(({ sMessage }) => sMessage)).toEqual(texts)
})

it.each([
  [59, ['I', 'am', 'late']],
  [61, []],
])(
  'after a restart, sends these of three messages that were written offline %i minutes ago: %j',
  async (minutes, sent) => {
    app.mockDialogs()
    app.device.isOnline = false
    for (const text of ['I', 'am', 'late']) app.getClient('chat').sendText(2, text)
    await vi.advanceTimersByTimeAsync(minutes * 60_000)
    await restartApp()
    app.device.isOnline = true
    const { outbox } = app.getClient('chat')
    await vi.advanceTimersByTimeAsync(0)
    expect(site.asked('chat/sendmessage').map(({ sMessage }) => sMessage)).toEqual(sent)
    expect(outbox.getFailed()).toHaveLength(3 - sent.length)
  },
)

it.each([
  ['was sent, but not answered,', { change: () => new Promise(() => {}) }],
  ['was still being sent', 'slow'],
] as const)('after a restart, finds a message that %s when the phone ended the app', async (_, fault) => {
  const { toast } = app.mockDialogs()
  site.next('chat/getmessages', 'slow')
  void open(() => new app.ChatThread(app.getClient('chat'), 2, app.ChatMessage)).loadMore()
  site.next('chat/sendmessage', fault)
  app.getClient('chat').sendText(2, 'Are you up?')
  await vi.advanceTimersByTimeAsync(0)
  expect(site.asked('chat/sendmessage')).toHaveLength(1)
  await restartApp()
  expect(app.getClient('chat').outbox.all).toHaveLength(1)
  app.startChat('chat')
  app.getClient('chat').sendText(2, 'Hello?')
  await vi.advanceTimersByTimeAsync(6000)
  expect(app.getClient('chat').outbox.all).toEqual([])
  expect(chatsOf(site).messages.slice(-2)).toMatchObject([{ text: 'Are you up?' }, { text: 'Hello?' }])
  expect(toast).not.toHaveBeenCalled()
})

/** The site stores the message, but its response gets lost. */
const loseAnswer = { change: () => undefined }

it('reads messages that older versions of the app have stored, and sends only those that the site does not have', async () => {
  app.mockDialogs()
  const { write } = chatsOf(site)
  const { id: after } = write({ from: 2, to: 1, text: 'Are you up?' })
  const all = [
    { text: 'Sent', status: 'sending', after },
    { text: 'Sent, too', status: 'sending', after },
    { text: 'Waiting', status: 'sending' },
    { text: 'Refused', status: 'error', isTold: true },
    { text: 'Lost', status: 'error', isTold: true, after },
  ].map((message, i) => ({ partner: 2, name: 'Ana Prado', ...message, key: i + 1, time: Date.now() }))
  const stored = { place: 'chat outbox', text: JSON.stringify({ all }), isOnItsWay: false, lacksFile: false }
  for (const text of ['Sent', 'Sent, too']) write({ from: 1, to: 2, text })
  app.forgetSession()
  localStorage.setItem('entered', JSON.stringify({ 1: [{ ...stored, time: Date.now() }] }))
  app.startSession({ iUserId: 1, token: 'sample-token' })
  const { outbox, retry } = app.getClient('chat')
  const getSent = () => site.asked('chat/sendmessage').map(({ sMessage }) => sMessage)
  await vi.advanceTimersByTimeAsync(5001)
  expect(getSent()).toEqual(['Waiting'])
  expect(outbox.getFailed().map(({ text }) => text)).toEqual(['Refused', 'Lost'])

  // The last one arrives only now.
  write({ from: 1, to: 2, text: 'Lost' })
  for (const sent of outbox.getFailed()) void retry(sent)
  await vi.advanceTimersByTimeAsync(0)
  expect(getSent()).toEqual(['Waiting', 'Refused'])
  expect(outbox.all).toEqual([])
})

it.each([
  ['OK', 'OK', 'OK'],
  ['OK\n:)', 'OK\n<img src="/smile.png">', 'OK'],
  ['At <b>8</b>', 'At &lt;b&gt;8&lt;/b&gt;', 'At 9'],
])('finds %j after its response was lost, and sends nothing twice', async (text, stored, other) => {
  const client = app.getClient('chat')
  const thread = open(() => new app.ChatThread(client, 2, app.ChatMessage))
  await thread.loadMore()
  // A message with the same text was sent before.
  client.sendText(2, text)
  await vi.advanceTimersByTimeAsync(0)
  // This one doesn't reach the site.
  site.next('chat/sendmessage', 'lose')
  client.sendText(2, other)
  site.next('chat/sendmessage', { change: () => void (chatsOf(site).messages.at(-1)!.text = stored) })
  client.sendText(2, text)
  await vi.advanceTimersByTimeAsync(5001)
  expect(getRows(thread).slice(-2)).toEqual([
    [stored.replace('\n', '<br>'), ''],
    [app.ChatMessage.from({ sMessage: other }).getBody(), 'error'],
  ])
  expect(site.asked('chat/sendmessage')).toHaveLength(3)
})

const answerLate = { change: (reply: unknown) => new Promise(done => setTimeout(done, 1000, reply)) }

it.each([
  ['has arrived', loseAnswer, undefined, 0],
  ['is lost', 'lose', answerLate, 1],
  ['is lost', 'lose', { change: () => [] }, 1],
] as const)(
  'recognises whether a message %s, even if the next one has the same text',
  async (_, first, second, failed) => {
    const client = app.getClient('chat')
    await client.loadNewMessages(2)
    site.next('chat/sendmessage', first)
    if (second) site.next('chat/sendmessage', second)
    for (let i = 0; i < 5; i++) site.next('chat/getmessages', 'lose')
    for (const text of ['OK', 'OK']) client.sendText(2, text)
    await vi.advanceTimersByTimeAsync(30_000)
    await client.loadNewMessages(2)
    await vi.advanceTimersByTimeAsync(60_000)
    expect(client.outbox.all.map(({ status }) => status)).toEqual(Array(failed).fill('error'))
  },
)

it('finds two sent messages with the same text, although the newest page has only one of them', async () => {
  const { toast } = app.mockDialogs()
  app.$coreSettings.set({ chat_module: 'chat' })
  const client = app.startChat('chat')!
  client.setMuteNotification(false)
  open(() => client.setCurrent(2))
  await client.loadNewMessages(2)
  for (let i = 0; i < 2; i++) site.next('chat/sendmessage', loseAnswer)
  for (let i = 0; i < 6; i++) site.next('chat/getmessages', 'lose')
  for (const text of ['OK', 'OK']) client.sendText(2, text)
  await vi.advanceTimersByTimeAsync(0)
  for (let i = 0; i < 12; i++) chatsOf(site).write({ from: 2, to: 1, text: 'Are you up?' })
  await vi.advanceTimersByTimeAsync(30_000)
  await open(() => new app.ChatThread(client, 2, app.ChatMessage)).loadMore()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(client.outbox.all).toEqual([])
  expect(toast).not.toHaveBeenCalled()
})

it('can send a lost message again while another one with the same text is being sent', async () => {
  const client = app.getClient('chat')
  await client.loadNewMessages(2)
  for (const fault of ['lose', undefined, answerLate] as const) {
    if (fault) site.next('chat/sendmessage', fault)
    client.sendText(2, 'OK')
    await vi.advanceTimersByTimeAsync(fault === 'lose' ? 5001 : 0)
  }
  void client.retry(client.outbox.getFailed()[0]!)
  await vi.advanceTimersByTimeAsync(1001)
  expect(client.outbox.all).toEqual([])
  expect(site.asked('chat/sendmessage')).toHaveLength(4)
})

it.each([
  ['shows', 0],
  ['refuses for a moment', 2],
])(
  'does not confuse a lost message with an older one from before a restart, if the site %s the conversation',
  async (_, refusals) => {
    app.$coreSettings.set({ chat_module: 'chat' })
    const { write } = chatsOf(site)
    write({ from: 2, to: 1, text: 'Tea?' })
    write({ from: 1, to: 2, text: 'OK' })
    const screen = effectScope()
    await screen.run(() => new app.ChatThread(app.getClient('chat'), 2, app.ChatMessage))!.loadMore()
    screen.stop()
    await restartApp()
    app.startChat('chat')!.setMuteNotification(false)
    // The first ping returns old messages, but not the member's answer.
    await vi.advanceTimersByTimeAsync(5001)
    for (let i = 0; i < refusals; i++) site.next('chat/getmessages', 'refuse')
    site.next('chat/sendmessage', 'lose')
    app.getClient('chat').sendText(2, 'OK')
    await vi.advanceTimersByTimeAsync(5001)
    expect(app.getClient('chat').outbox.getFailed()).toHaveLength(1)
  },
)

it.each(['lose', 'refuse'] as const)(
  'before sending a message again, looks for it in all newer pages, and stops if one can not be loaded: %s',
  async fault => {
    const client = app.getClient('chat')
    await open(() => new app.ChatThread(client, 2, app.ChatMessage)).loadMore()
    site.next('chat/sendmessage', 'lose')
    client.sendText(2, 'Are you up?')
    await vi.advanceTimersByTimeAsync(5001)
    // The first message of these is the lost one, which has arrived after all.
    for (let i = 0; i <= 60; i++) chatsOf(site).write({ from: i ? 2 : 1, to: i ? 1 : 2, text: 'Are you up?' })
    const [sent] = client.outbox.all
    // The page that can't be loaded may be the one with the message.
    site.next('chat/getmessages', { change: page => page })
    site.next('chat/getmessages', fault)
    for (const left of [[sent], []]) {
      void client.retry(client.outbox.all[0]!)
      await vi.advanceTimersByTimeAsync(0)
      expect(client.outbox.all.map(({ text, status }) => [text, status])).toEqual(
        left.map(() => ['Are you up?', 'error']),
      )
    }
    expect(site.asked('chat/sendmessage')).toHaveLength(1)
  },
)

it('goes on sending after the conversation is closed, and reports undelivered messages once', async () => {
  const { toast } = app.mockDialogs()
  const client = app.getClient('chat')
  for (const [id, sFullName] of Object.entries({ 2: 'Ana Prado', 3: 'Marco &amp; Co' }))
    client.partners.set(id, app.ChatPartner.from({ sFullName }))
  const screen = effectScope()
  const thread = screen.run(() => new app.ChatThread(client, 2, app.ChatMessage))!
  await thread.loadMore()
  site.next('chat/sendmessage', 'slow')
  client.sendText(2, 'Back in a minute')
  site.next('chat/sendmessage', 'lose')
  client.sendText(2, 'Are you there?')
  screen.stop()
  const next = open(() => new app.ChatThread(client, 2, app.ChatMessage))
  await next.loadMore()
  expect(
    getRows(next)
      .slice(-2)
      .map(([, status]) => status),
  ).toEqual(['sending', 'sending'])
  await vi.advanceTimersByTimeAsync(7000)
  expect(getRows(next).slice(-2)).toEqual([
    ['Back in a minute', ''],
    ['Are you there?', 'error'],
  ])
  expect(toast).toHaveBeenCalledWith('Message was not delivered: Ana Prado')
  expect(client.outbox.hasFailed('2')).toBe(true)

  // If messages fail while the app is in the background, one toast names them all when it's open again.
  toast.mockClear()
  app.device.isInBackground = true
  for (const id of [2, 3, 3]) {
    site.next('chat/sendmessage', 'refuse')
    client.sendText(id, `For ${id}`)
  }
  await vi.advanceTimersByTimeAsync(0)
  for (let returns = 1; returns <= 2; returns++) {
    app.device.isInBackground = false
    await vi.advanceTimersByTimeAsync(100)
    app.device.isInBackground = true
  }
  app.device.isInBackground = false
  expect(toast.mock.calls).toEqual([['Message was not delivered: Marco &amp; Co']])
})

it('keeps unsent messages for the same member after signing out, and sends none of them twice', async () => {
  const { toast } = app.mockDialogs()
  await open(() => new app.ChatThread(app.getClient('chat'), 2, app.ChatMessage)).loadMore()
  site.next('chat/sendmessage', 'slow')
  for (const text of ['I have to go', 'See you']) app.getClient('chat').sendText(2, text)
  await vi.advanceTimersByTimeAsync(0)
  for (const [iUserId, sent] of [
    [3, 1],
    [1, 2],
  ] as const) {
    await restartApp(iUserId)
    await vi.advanceTimersByTimeAsync(2000)
    app.startChat('chat')
    await vi.advanceTimersByTimeAsync(0)
    expect(app.getClient('chat').outbox.all).toEqual([])
    expect(site.asked('chat/sendmessage')).toHaveLength(sent)
  }
  expect(toast).not.toHaveBeenCalled()
})

it('shows messages that were written during the first load at the end, and does not mark read ones as new', async () => {
  app.$coreSettings.set({ chat_module: 'chat' })
  const client = app.startChat('chat')!
  client.setMuteNotification(false)
  const screen = effectScope()
  const thread = screen.run(() => new app.ChatThread(client, 2, app.ChatMessage))!
  const read = { iMessageId: 9001, iSenderId: 2, sMessage: 'Are you up?', iTimestamp: 9 }
  site.next('chat/getmessages', { reply: [read] })
  const loading = thread.loadMore()
  site.next('chat/sendmessage', 'refuse')
  for (const text of ['Since five', 'And you?']) client.sendText(2, text)
  await loading
  await vi.advanceTimersByTimeAsync(0)
  expect(
    getRows(thread)
      .map(([text]) => text)
      .slice(-3),
  ).toEqual(['Are you up?', 'And you?', 'Since five'])
  screen.stop()
  site.next('chat/ping', {
    reply: { iLastTimeStamp: 9, aNewMessages: [read, { ...read, iMessageId: 9002, iSenderId: 3 }] },
  })
  await vi.advanceTimersByTimeAsync(5000)
  expect(client.unreadIds).toEqual([3])
})

it('keeps a conversation read after a restart, and marks it as read if the member answers on another device', async () => {
  const { write } = chatsOf(site)
  app.$coreSettings.set({ chat_module: 'chat' })
  let client = app.startChat('chat')!
  for (const from of [2, 3, 4]) write({ from, to: 1, text: 'Hi' })
  const screen = effectScope()
  await screen.run(() => new app.ChatThread(client, 2, app.ChatMessage))!.loadMore()
  screen.stop()

  await restartApp()
  write({ from: 1, to: 3, text: 'Hello' })
  client = app.startChat('chat')!
  client.setMuteNotification(false)
  await vi.advanceTimersByTimeAsync(5001)
  expect(client.unreadIds).toEqual([4])
  write({ from: 2, to: 1, text: 'And?' })
  await vi.advanceTimersByTimeAsync(5001)
  expect(client.unreadIds).toEqual([4, 2])

  // A member who leaves before the messages are loaded hasn't read them.
  for (const [wait, unread] of [
    [100, [4, 2]],
    [2000, [4]],
  ] as const) {
    site.next('chat/getmessages', 'slow')
    const screen = effectScope()
    const thread = screen.run(() => {
      client.setCurrent(2)
      return new app.ChatThread(client, 2, app.ChatMessage)
    })!
    void thread.loadMore()
    await vi.advanceTimersByTimeAsync(wait)
    expect(client.unreadIds).toEqual([4])
    screen.stop()
    expect(client.unreadIds).toEqual(unread)
  }
  write({ from: 1, to: 4, text: 'Hello' })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(client.unreadIds).toEqual([])
})

it('knows after signing in again what the member has read, but does not take that over for another one', async () => {
  const { write } = chatsOf(site)
  app.$coreSettings.set({ chat_module: 'chat' })
  write({ from: 3, to: 2, text: 'Hi Ana' })
  write({ from: 3, to: 1, text: 'Hi' })
  const screen = effectScope()
  await screen.run(() => new app.ChatThread(app.startChat('chat')!, 3, app.ChatMessage))!.loadMore()
  screen.stop()

  // This session ends before its chat was started.
  await restartApp()
  app.forgetSession()
  app.startSession({ iUserId: 2, token: site.signIn(site.members[1]!) })
  app.startChat('chat')!.setMuteNotification(false)
  await vi.advanceTimersByTimeAsync(5001)
  expect(app.getClient('chat').unreadIds).toEqual([3])

  app.forgetSession()
  await restartApp()
  app.startChat('chat')!.setMuteNotification(false)
  await vi.advanceTimersByTimeAsync(5001)
  expect(app.getClient('chat').unreadIds).toEqual([])
})

it.each([
  ['with', 2],
  ['without', 5],
])('no longer counts a partner %s other messages whose new one was deleted before it was read', async (_, partner) => {
  const { write, messages } = chatsOf(site)
  app.$coreSettings.set({ chat_module: 'chat' })
  const client = app.startChat('chat')!
  client.setMuteNotification(false)
  write({ from: partner, to: 1, text: 'Oops' })
  await vi.advanceTimersByTimeAsync(5001)
  messages.pop()
  const screen = effectScope()
  const thread = screen.run(() => {
    client.setCurrent(partner)
    return new app.ChatThread(client, partner, app.ChatMessage)
  })!
  await thread.loadMore()
  screen.stop()
  expect(client.unreadIds).toEqual([])
})

it('keeps a message unread that arrives just before the member sends one and leaves', async () => {
  const { write } = chatsOf(site)
  app.$coreSettings.set({ chat_module: 'chat' })
  const client = app.startChat('chat')!
  client.setMuteNotification(false)
  const screen = effectScope()
  await screen
    .run(() => {
      client.setCurrent(2)
      return new app.ChatThread(client, 2, app.ChatMessage)
    })!
    .loadMore()
  write({ from: 2, to: 1, text: 'Not today!' })
  client.sendText(2, 'See you at eight')
  await vi.advanceTimersByTimeAsync(1000)
  screen.stop()
  await vi.advanceTimersByTimeAsync(40_000)
  expect(client.unreadIds).toEqual([2])
})

it('remembers exactly those messages as read that were on the screen when the phone ended the app', async () => {
  const { write } = chatsOf(site)
  app.$coreSettings.set({ chat_module: 'chat' })
  const begin = () => {
    app.startChat('chat')!.setMuteNotification(false)
    return open(() => {
      app.getClient('chat').setCurrent(2)
      return new app.ChatThread(app.getClient('chat'), 2, app.ChatMessage)
    })
  }
  // A ping reports this message before the first page is loaded, which doesn't have it.
  site.next('chat/getmessages', { change: page => new Promise(done => setTimeout(done, 5500, page)) })
  void begin().loadMore()
  await vi.advanceTimersByTimeAsync(0)
  write({ from: 2, to: 1, text: 'Are you up?' })
  await vi.advanceTimersByTimeAsync(5501)
  await restartApp()
  app.startChat('chat')!.setMuteNotification(false)
  await vi.advanceTimersByTimeAsync(5001)
  expect(app.getClient('chat').unreadIds).toEqual([])

  // Only the page with the latest messages can be loaded, and not the one before it.
  const thread = begin()
  await thread.loadMore()
  for (let i = 0; i < 20; i++) write({ from: 2, to: 1, text: `${i}` })
  site.next('chat/getmessages', { change: page => page })
  site.next('chat/getmessages', 'lose')
  await thread.reloadNewestPage()
  await restartApp()
  app.startChat('chat')!.setMuteNotification(false)
  await vi.advanceTimersByTimeAsync(5001)
  expect(app.getClient('chat').unreadIds).toEqual([2])
})

it.each([
  ['', [2]],
  ['Nearly there', []],
])(
  'keeps messages unread that came while the member was offline, also after a restart, unless they answer on another device: %j',
  async (answer, unread) => {
    const { write } = chatsOf(site)
    app.$coreSettings.set({ chat_module: 'chat' })
    const client = app.startChat('chat')!
    client.setMuteNotification(false)
    await client.loadNewMessages(2)
    app.device.isOnline = false
    client.sendText(2, 'I’m late')
    write({ from: 2, to: 1, text: 'Where are you?' })
    if (answer) write({ from: 1, to: 2, text: answer })
    app.device.isOnline = true
    await vi.advanceTimersByTimeAsync(40_000)
    expect(client.outbox.all).toEqual([])
    expect(client.unreadIds).toEqual(unread)
    await restartApp()
    app.startChat('chat')!.setMuteNotification(false)
    await vi.advanceTimersByTimeAsync(40_000)
    expect(app.getClient('chat').unreadIds).toEqual(unread)
  },
)

it.each([
  // After four seconds, the conversation is requested again.
  ['fails', { status: 502 }, 4],
  ['gets no response', { reply: new Promise(() => {}) }, 3],
])('shows messages that the member writes on another device, even if the first request %s', async (_, fault, times) => {
  app.mockDialogs()
  const thread = open(() => new app.ChatThread(app.getClient('chat'), 2, app.ChatMessage))
  site.next('chat/getmessages', fault)
  void thread.loadMore()
  await vi.advanceTimersByTimeAsync(0)
  expect(thread.items).toEqual([])
  for (const text of ['From the website', 'From a tablet']) {
    chatsOf(site).write({ from: 1, to: 2, text })
    await vi.advanceTimersByTimeAsync(15_001)
    expect(thread.items.at(-1)?.getBody()).toBe(text)
  }
  // The first page isn't requested once more: if that failed, the member might leave without having seen the messages.
  expect(site.asked('chat/getmessages')).toHaveLength(times)
})

it('lists all partners again after a search for which the site has returned only the matches', async () => {
  const { list } = open(() => new app.Chats(app.getClient('chat')))
  await list.loadMore()
  const { length } = list.items
  list.search.sSearch = 'Kofi'
  site.next('chat/getchatlist', { change: rows => (rows as object[]).slice(0, 1) })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(site.asked('chat/getchatlist').at(-1)).toMatchObject({ sSearch: 'Kofi' })
  expect(list.items).toHaveLength(length)
})

it('does not count an unread message from somebody who is not in the list of partners', async () => {
  const client = app.getClient('chat')
  for (const id of [3, 999]) client.setUnread(id)
  const vm = open(() => new app.Chats(client, '999'))
  await vm.list.loadMore()
  await nextTick()
  expect(client.unreadIds).toEqual([3])
})

it.each([
  ['vtchat', 'vtchat/pingStatus', { iIsGoOnline: 0 }, '1'],
  ['cometchat', 'cometchat/chat/changestatus', { sStatus: 'available' }, 'busy'],
] as const)('keeps the status that the member has chosen in %s when an older response arrives', async (...row) => {
  const [kind, api, answer, status] = row
  site.next(api, { reply: new Promise(done => setTimeout(done, 1000, answer)) })
  const client = app.startChat(kind)!
  void client.updateStatus()
  await client.changeStatus(status)
  await vi.advanceTimersByTimeAsync(1000)
  expect(client.status).toBe(status)
})

it('shows a message that arrives while the history is loading after the old ones', async () => {
  const client = app.getClient('vtchat')
  const history = open(() => new app.History(client, '2'))
  const loading = history.loadMore()
  client.newMessages.emit([{ iMessageId: 9001, iSenderId: 2, iReceiverId: 1, sText: 'Just now' }])
  await loading
  expect(history.items.length).toBeGreaterThan(2)
  expect(history.items.at(-1)!.getBody()).toBe('Just now')
})

it('loads the names of two partners whose conversations are opened one right after the other', async () => {
  const opened = ['2', '3'].map(id => open(() => new app.ConversationPage(id)))
  await expect.poll(() => opened.map(({ partner }) => partner.getTitle())).toEqual(['Ana Prado', 'Marco Bellini'])
})

/** Connects the app's sockets to the stand-in for the site, without a network. */
function useSockets() {
  class Line {
    static all: Line[] = []
    onopen?: (event: object) => void
    onmessage?: (event: object) => void
    onclose?: (event: object) => void
    isDead = false
    readonly end = {
      // Each message arrives twice.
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

/** Sends a message to the site from another device, so it arrives there even if the app's own socket is dead. */
function write(text: string, from = 2, to = 1) {
  const other = { send: () => {}, close: () => {} } as unknown as SiteSocket
  site.connect(other)
  const data = { iReceiverId: `${to}`, sUserIdHash: `member-${from}`, sText: text }
  other.onmessage!({ data: JSON.stringify({ action: 'sendMessageAsText', data }) } as never)
}

async function openVtchat() {
  const client = app.getClient('vtchat')
  app.startChat('vtchat')
  await vi.advanceTimersByTimeAsync(5001)
  const thread = open(() => new app.ChatThread(client, '2', app.VtchatMessage))
  await thread.loadMore()
  const count = thread.items.length
  const getTexts = () => thread.items.slice(count).map(item => `${item.getBody()} ${item.unsent?.status ?? ''}`.trim())
  return { client, thread, getTexts }
}

it('neither loses nor duplicates messages when the socket breaks', async () => {
  app.mockDialogs()
  const lines = useSockets()
  site.next('vtchat/getConfig', 'refuse')
  const { client, thread, getTexts } = await openVtchat()
  expect(lines).toEqual([])
  // This message waits until the socket is open.
  client.sendText('2', 'Early')
  await vi.advanceTimersByTimeAsync(5001)
  expect(lines.map(({ address }) => address)).toEqual(['ws://localhost:9009/chat'])
  expect(site.frames[0]).toEqual({ action: 'authConnectionWithPlatform', data: { sUserIdHash: 'member-1' } })

  write('One')
  client.sendText('2', 'Two')
  await vi.advanceTimersByTimeAsync(0)
  lines[0]!.isDead = true
  client.sendText('2', 'Three')
  await vi.advanceTimersByTimeAsync(0)
  write('Four')
  lines[0]!.onclose!({})
  await vi.advanceTimersByTimeAsync(0)
  expect(getTexts()).toEqual(['Early', 'One', 'Two', 'Four', 'Three sending'])
  expect(client.isConnected()).toBe(false)
  client.sendPhotos('2', ['blob:photo'])
  await vi.advanceTimersByTimeAsync(5001)
  write('Five')
  await vi.advanceTimersByTimeAsync(5001)
  expect(getTexts()).toEqual(['Early', 'One', 'Two', 'Four', '', 'Five', 'Three error'])
  expect(site.frames.at(-2)).toMatchObject({ action: 'sendMessageWithFiles', data: { iReceiverId: '2' } })

  // The late close event of the first socket changes nothing.
  await vi.advanceTimersByTimeAsync(10_000)
  expect(lines).toHaveLength(2)
  expect(client.isConnected()).toBe(true)
  expect(client.unreadIds).toEqual([2])

  // A message that arrives while the thread is loaded again stays, and invalid data is ignored.
  site.next('vtchat/threadInfo', { reply: { aMessages: [] } })
  const reading = thread.refresh()
  write('Six')
  for (const data of ['null', '{', '{"action":"echo","method":"sendMessageAsTextRes","data":"?"}'])
    lines[1]!.onmessage!({ data })
  await reading
  expect(getTexts().slice(-2)).toEqual(['Six', 'Three error'])
  expect(client.unreadIds).toEqual([2])

  // A socket may be dead although it looks open.
  lines[1]!.isDead = true
  client.sendText('2', 'Seven')
  await vi.advanceTimersByTimeAsync(30_000)
  expect(client.isConnected()).toBe(false)
  await vi.advanceTimersByTimeAsync(10_001)
  expect(getTexts().at(-1)).toBe('Seven error')
  void client.retry(thread.items.at(-1)!.unsent!)
  await vi.advanceTimersByTimeAsync(0)
  expect(getTexts().slice(-2)).toEqual(['Seven', 'Three error'])
  app.forgetSession()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(lines).toHaveLength(3)
  expect(localStorage.getItem('vtchatUnreadIds')).toBeNull()
})

it('recognises sent messages whose text the server has changed, and those from another device', async () => {
  const lines = useSockets()
  const { client, thread, getTexts } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  for (const text of ['Damn, late again :D', 'OK', 'OK', 'B-)']) client.sendText('2', text)
  await vi.advanceTimersByTimeAsync(0)
  const [grin, cool] = ['😀', '😎'].map(sign => `<img class="emojioneemoji" src="/picture/emoji-${sign}.svg">`)
  expect(getTexts()).toEqual([`****, late again ${grin}`, 'OK', 'OK', cool])

  // One message gets lost, although the socket stays open.
  const { onmessage } = lines[0]!.end
  lines[0]!.end.onmessage = () => {}
  client.sendText('2', 'From the phone')
  await vi.advanceTimersByTimeAsync(0)
  lines[0]!.end.onmessage = onmessage
  write('From the website', 1, 2)
  client.sendText('2', 'Next')
  await vi.advanceTimersByTimeAsync(0)
  expect(getTexts().slice(4)).toEqual(['From the website', 'Next', 'From the phone sending'])
  await vi.advanceTimersByTimeAsync(121_000)
  expect(getTexts().slice(6)).toEqual(['From the phone error'])

  // If the message has arrived after all, its text doesn't go back into the text box.
  lines.at(-1)!.isDead = true
  write('From the phone', 1, 2)
  await client.moveToDraft(thread.items.at(-1)!.unsent!)
  expect(getTexts().slice(6)).toEqual(['From the phone'])
  expect(client.useDraft(2).entered.text).toBe('')
})

it('does not take one message for the copies of two sent ones', async () => {
  const lines = useSockets()
  const { client } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  const { onmessage } = lines[0]!.end
  lines[0]!.end.onmessage = () => {}
  client.sendText('2', '👍')
  await vi.advanceTimersByTimeAsync(0)
  lines[0]!.end.onmessage = onmessage
  client.sendText('2', ':D')
  await vi.advanceTimersByTimeAsync(121_000)
  // Right after the start, the app doesn't know yet which emoticons the server's pictures stand for.
  client.config!.aEmoticon = false
  await client.moveToDraft(client.outbox.all[0]!)
  expect(client.useDraft(2).entered.text).toBe('👍')
})

it('knows how many of several messages with the same text are lost', async () => {
  const lines = useSockets()
  const { client } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  lines[0]!.isDead = true
  for (const pause of [23_000, 7500, 1500, 60_000]) {
    client.sendText('2', 'OK')
    await vi.advanceTimersByTimeAsync(pause)
  }
  expect(chatsOf(site).messages.filter(({ text }) => text === 'OK')).toHaveLength(2)
  expect(client.outbox.getFailed()).toHaveLength(2)
})

it.each([
  ['', []],
  [', also if the page begins with a separator', [{ sType: 'separator', sText: 'Today' }]],
])('finds a sent message behind more new ones than the server sends in a page%s', async (_when, firstRows) => {
  const lines = useSockets()
  const { client } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  const addFirstRows = (reply: any) => (reply.aMessages ? { aMessages: [...firstRows, ...reply.aMessages] } : reply)
  site.always = { change: addFirstRows }
  lines[0]!.end.send = () => {}
  client.sendText('2', 'Are you up?')
  await vi.advanceTimersByTimeAsync(0)
  for (let i = 0; i < 25; i++) write('Are you up?')
  await vi.advanceTimersByTimeAsync(31_000)
  expect(client.outbox.all).toEqual([])
})

it('keeps all messages if each page that the server sends begins with a separator', async () => {
  useSockets()
  const addSeparator = (reply: any) =>
    reply.aMessages ? { aMessages: [{ sType: 'separator', sText: 'Today' }, ...reply.aMessages] } : reply
  site.always = { change: addSeparator }
  const { thread } = await openVtchat()
  const textsBefore = thread.items.map(item => item.getBody())
  await vi.advanceTimersByTimeAsync(5001)
  const texts = ['One', 'Two', 'Three']
  for (const text of texts) {
    write(text)
    await vi.advanceTimersByTimeAsync(16_000)
  }
  expect(thread.items.map(item => item.getBody())).toEqual([...textsBefore, ...texts])
})

it('reports a photo whose upload was lost, and sends it again once there is a network', async () => {
  const { alert } = app.mockDialogs()
  useSockets()
  const { client, getTexts } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  site.next('vtchat/upload', loseAnswer)
  client.sendPhotos('2', ['blob:photo'])
  await vi.advanceTimersByTimeAsync(0)
  expect(alert.mock.calls).toEqual([['Can not load data from server']])
  expect(getTexts()).toEqual(['error'])

  app.device.isOnline = false
  void client.retry(client.outbox.all[0]!)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(getTexts()).toEqual(['sending'])
  app.device.isOnline = true
  await vi.advanceTimersByTimeAsync(5001)
  expect(getTexts()).toEqual([''])
  expect(alert).toHaveBeenCalledOnce()
})

it('leaves out a photo that can’t be read, and sends the others', async () => {
  const { alert } = app.mockDialogs()
  useSockets()
  const { client, getTexts } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  client.sendPhotos('2', ['blob:broken', 'blob:photo'])
  client.sendPhotos('2', ['blob:broken'])
  await vi.advanceTimersByTimeAsync(5001)
  expect(getTexts()).toEqual([''])
  expect(site.asked('vtchat/upload')).toHaveLength(1)
  expect(client.outbox.all).toEqual([])
  expect(alert.mock.calls.flat()).toEqual(['This photo can not be read', 'This photo can not be read'])
})

const untitled = { id: 1, name: '[Untitled].jpg', type: 'image/jpeg' }

it.each([{ sType: 'file', data: JSON.stringify([untitled]) }, { unsent: { photos: [{ file: untitled }] } }])(
  'hides the placeholder for the name of a photo: %j',
  message => expect(app.VtchatMessage.from(message).getFiles()).toMatchObject([{ id: 1, name: '' }]),
)

it('keeps the order of photos and texts, however slow the connection is', async () => {
  const lines = useSockets()
  const { client, getTexts } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  const { onmessage } = lines[0]!.end
  lines[0]!.end.onmessage = event => void setTimeout(() => onmessage!(event), 20_000)
  site.next('vtchat/upload', { change: reply => new Promise(done => setTimeout(done, 60_000, reply)) })
  // A photo takes a moment to load after it was picked.
  const picked = app.trackPickedPhoto(new Promise(done => setTimeout(done, 1000)))
  void picked.then(() => client.sendPhotos('2', ['blob:photo']))
  client.sendText('2', 'Do you see it?')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(getTexts()).toEqual(['sending', 'Do you see it? sending'])
  await vi.advanceTimersByTimeAsync(62_000)
  expect(getTexts()).toEqual(['', 'Do you see it?'])
  expect(lines).toHaveLength(1)
})

it('shows new messages although the socket is dead without an event', async () => {
  const lines = useSockets()
  const { client, getTexts } = await openVtchat()
  const screen = effectScope()
  await screen.run(() => new app.ChatThread(client, '3', app.VtchatMessage))!.loadMore()
  screen.stop()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(lines).toHaveLength(1)
  lines[0]!.isDead = true
  write('Are you up?')
  write('This is Marco', 3)
  await vi.advanceTimersByTimeAsync(15_001)
  expect(getTexts()).toEqual(['Are you up?'])
  await vi.advanceTimersByTimeAsync(300_000)
  expect(client.unreadIds).toEqual([3])
})

it('loads a message that the socket reports without an id', async () => {
  const lines = useSockets()
  const { client, getTexts } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  const { end } = lines[0]!
  const { send } = end
  end.send = (data: string) => send(data.replace(/"iMessageId":\d+,/, ''))
  write('Are you up?')
  client.sendText('2', 'Yes')
  write('This is Marco', 3)
  await vi.advanceTimersByTimeAsync(0)
  expect(getTexts()).toEqual(['Are you up?', 'Yes'])
  expect(client.unreadIds).toEqual([2, 3])
})

it('sends no requests in the background, and loads all new messages after that', async () => {
  const lines = useSockets()
  const { client, thread } = await openVtchat()
  await vi.advanceTimersByTimeAsync(5001)
  const countAsked = () => site.calls.filter(({ api }) => api.startsWith('vtchat')).length
  const asked = countAsked()
  app.device.isInBackground = true
  lines[0]!.isDead = true
  for (let i = 1; i <= 30; i++) write(`${i}`)
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect([lines.length, countAsked()]).toEqual([1, asked])
  app.device.isInBackground = false
  await vi.advanceTimersByTimeAsync(1)
  expect(lines).toHaveLength(2)
  write('31')
  await vi.advanceTimersByTimeAsync(1)
  // The site returns the last twenty.
  expect(thread.items.map(item => item.getBody())).toEqual(Array.from({ length: 21 }, (_, i) => `${i + 11}`))
  // After a change of the network, the socket may be dead without an event.
  const screen = effectScope()
  await screen.run(() => new app.ChatThread(client, '3', app.VtchatMessage))!.loadMore()
  screen.stop()
  client.unreadIds = []
  lines[1]!.isDead = true
  write('This is Marco', 3)
  app.device.network = 'cellular'
  await vi.advanceTimersByTimeAsync(1)
  expect(lines).toHaveLength(3)
  expect(client.unreadIds).toEqual([3])
})

it('loads the id of the member again if the server does not know it, and reconnects less and less often', async () => {
  const lines = useSockets()
  const { client } = await openVtchat()
  const connect = site.connect
  site.connect = socket => {
    connect(socket)
    socket.close = () => lines.at(-1)!.onclose!({})
  }
  client.config!.sUserIdHash = 'nobody'
  lines[0]!.onclose!({})
  await vi.advanceTimersByTimeAsync(5001)
  expect([lines.length, client.isConnected()]).toEqual([2, false])
  await vi.advanceTimersByTimeAsync(10_001)
  expect([lines.length, client.isConnected()]).toEqual([3, true])
  expect(site.asked('vtchat/getConfig')).toHaveLength(2)

  site.connect = () => lines.at(-1)!.onclose!({})
  lines.at(-1)!.onclose!({})
  const { length } = lines
  await vi.advanceTimersByTimeAsync(600_000)
  expect(lines.length - length).toBeLessThan(15)
  expect(lines.length - length).toBeGreaterThan(10)
})
