import { effectScope } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { mailOf } from '../../../../site/content/messages'
import { useSite } from '../../../../site/testing'
import { ConversationPage } from './conversation-page'

it('reads a conversation once, and again when it is pulled down', async () => {
  const site = useSite()
  const screen = effectScope()
  onTestFinished(() => screen.stop())
  const vm = screen.run(() => new ConversationPage('62'))!
  await expect.poll(() => vm.messages.items).toHaveLength(3)
  await vm.messages.loadMore()
  expect(site.asked('message/detail')).toEqual([{ iItemId: '62' }])

  const { messages } = mailOf(site).find(({ id }) => id === 62)!
  messages.push({ iMessageId: 4000, by: 2, sBody: 'One more thing', iTimeStamp: 0 })
  await vm.refresh()
  expect(vm.messages.items.map(message => message.getBody())).toEqual(messages.map(({ sBody }) => sBody))
})
