import { type EffectScope, effectScope } from 'vue'
import { sessionEnds } from '@/global/session/session'
import type { ChatClient } from './chat-client'
import { chat, cometchat } from './chat-kinds'
import { PingClient } from './ping-client'
import { VtchatClient } from './vtchat-client'

const creators = {
  chat: () => new PingClient(chat),
  cometchat: () => new PingClient(cometchat),
  vtchat: () => new VtchatClient(),
}
export type ChatName = keyof typeof creators

/** The effect scope of the clients. It ends with the session, and not with the screen that first needed a client. */
let session: EffectScope | undefined
const clients = new Map<string, ChatClient>()

// Stopping the scope also stops the timers and sockets of its clients.
sessionEnds.add(() => {
  session?.stop()
  session = undefined
  clients.clear()
})

/** Returns the session's client for this chat, and creates it on the first call. */
export function getClient<N extends ChatName>(name: N): ReturnType<(typeof creators)[N]> {
  session ??= effectScope(true)
  const client = clients.get(name) ?? session.run<ChatClient>(creators[name])!
  clients.set(name, client)
  return client as ReturnType<(typeof creators)[N]>
}

/** Starts to receive messages. Returns undefined if the app has no chat with this name. */
export function startChat(name: string): ChatClient | undefined {
  if (!Object.hasOwn(creators, name)) return
  const client = getClient(name as ChatName)
  session!.run(client.start)
  return client
}
