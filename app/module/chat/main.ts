import { shallowRef } from 'vue'
import { chatbubbleEllipsesOutline } from 'ionicons/icons'
import { $coreSettings } from '@/global/session/core-settings'
import { headers } from '@/global/request/http2'
import { Pace } from '@/global/device/pace'
import { definePackage, type Screen } from '@/global/screens'
import { sessionBegins } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import type { ChatClient } from './client/chat-client'

const client = shallowRef<ChatClient>()

/** Repeats `startSiteChat` until it succeeds. */
const pace = new Pace(startSiteChat)

/** Starts the chat that the site uses. Its code is loaded only if the site has one. */
async function startSiteChat(): Promise<void> {
  if (!$viewer.isKnown()) return
  const name = await $coreSettings.findChat()
  const clients = name && (await import('./client/clients').catch(console.warn))
  if (client.value) return
  // The name is empty if the site has no chat, and undefined if the site couldn't be reached.
  const mayHaveChat = name !== ''
  if (mayHaveChat && !clients) return pace.scheduleRetry()
  // Otherwise, `pace` would run this again whenever the app comes back from the background.
  pace.pause()
  if (clients) client.value = clients.startChat(name)
}

const home = {
  component: () => import('./list/chats.vue'),
  history: { title: 'Chat', isRoot: true },
} satisfies Partial<Screen>

/**
 * Returns the screens of a chat whose conversations open in a window over the list. They have the same `page`, so that the list
 * is on the way back only once after the tap on a push, which leads to the second address.
 */
const createChatScreens = (name: string): Screen[] => [
  { path: `/${name}`, props: { name }, page: name, ...home },
  { path: `/${name}/:id`, sample: `/${name}/2`, props: { name }, page: name, ...home },
]

export default definePackage({
  name: 'chat',
  badge: {
    label: 'New messages',
    icon: chatbubbleEllipsesOutline,
    getCount: () => client.value?.getBadgeCount(),
    run: () => client.value?.goToChat(),
  },
  screens: [
    ...createChatScreens('chat'),
    ...createChatScreens('cometchat'),
    { path: '/vtchat', props: { name: 'vtchat' }, ...home },
    {
      path: '/vtchat/:id',
      sample: '/vtchat/2',
      component: () => import('./vtchat/conversation-page.vue'),
    },
    {
      path: '/vtchat/:id/history',
      sample: '/vtchat/2/history',
      component: () => import('./vtchat/history.vue'),
    },
  ],
  start() {
    sessionBegins.add(startSiteChat)
    // The session may have begun before this package was loaded.
    if (headers.token) void startSiteChat()
  },
})
