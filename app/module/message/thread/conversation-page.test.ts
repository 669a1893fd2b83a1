import { effectScope } from 'vue'
import { expect, it, onTestFinished } from 'vitest'
import { mailOf } from '../../../../site/content/messages'
import { useSite } from '../../../../site/testing'
import { $counters } from '@/global/session/counters'
import { ConversationPage } from './conversation-page'

it('reads a conversation once, and again when it is pulled down or somebody answers', async () => {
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
  const getTexts = () => vm.messages.items.map(message => message.getBody())
  expect(getTexts()).toEqual(messages.map(({ sBody }) => sBody))

  // An answer comes while it's open.
  await $counters.getStat()
  messages.push({ iMessageId: 3999, by: 2, sBody: 'And another', iTimeStamp: 0 })
  site.next('notification/update', {
    change: (stat: any) => ({ ...stat, iNumberOfMessage: stat.iNumberOfMessage + 1 }),
  })
  await $counters.getStat()
  await expect.poll(getTexts).toEqual(messages.map(({ sBody }) => sBody))
})
