import { effectScope } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { conversationsOf } from '../../../../site/content/messages'
import { mockSite } from '../../../../site/testing'
import { $counters } from '@/global/session/counters'
import { ConversationPage } from './conversation-page'

it('loads a conversation once, and again when it is pulled down', async () => {
  const site = mockSite()
  const screen = effectScope()
  onTestFinished(() => screen.stop())
  const vm = screen.run(() => new ConversationPage('62'))!
  await expect.poll(() => vm.messages.items).toHaveLength(3)
  await vm.messages.loadMore()
  expect(site.asked('message/detail')).toEqual([{ iItemId: '62' }])

  const { messages } = conversationsOf(site).find(({ id }) => id === 62)!
  messages.push({ iMessageId: 4000, by: 2, sBody: 'One more thing', iTimeStamp: 0 })
  await vm.refresh()
  const getTexts = () => vm.messages.items.map(message => message.getBody())
  expect(getTexts()).toEqual(messages.map(({ sBody }) => sBody))
})

it('shows replies that arrive while the conversation is open, even if it was unread before', async () => {
  const site = mockSite()
  const screen = effectScope()
  onTestFinished(() => screen.stop())
  const talk = conversationsOf(site).find(({ isRead }) => !isRead.get(1))!
  await $counters.getStat()
  const { totalMessage } = $counters.get()
  const vm = screen.run(() => new ConversationPage(String(talk.id)))!
  for (const [i, sBody] of ['One more thing', 'And another'].entries()) {
    await expect.poll(() => $counters.get().totalMessage).toBe(totalMessage! - 1)
    talk.messages.push({ iMessageId: 4000 + i, by: 2, sBody, iTimeStamp: 0 })
    talk.isRead.set(1, false)
    await $counters.getStat()
    await expect.poll(() => vm.messages.items.at(-1)?.getBody()).toBe(sBody)
  }
})
