import { effectScope } from 'vue'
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

/** The effect scope of the clients, because they must not stop with the screen that first needed them. */
const scope = effectScope(true)
const clients = new Map<string, ChatClient>()

/** Returns the client for this chat, and creates it on the first call. */
export function getClient<N extends ChatName>(name: N): ReturnType<(typeof creators)[N]> {
  const client = clients.get(name) ?? scope.run<ChatClient>(creators[name])!
  clients.set(name, client)
  return client as ReturnType<(typeof creators)[N]>
}

/** Starts to receive messages. Returns undefined if the app has no chat with this name. */
export function startChat(name: string): ChatClient | undefined {
  if (!Object.hasOwn(creators, name)) return
  const client = getClient(name as ChatName)
  scope.run(client.start)
  return client
}
