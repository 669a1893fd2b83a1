/*
 * The parts of the app that the tests of chats use. Each test loads all of them anew, as a start of the app does.
 */
export { $coreSettings } from '@/global/session/core-settings'
export { device } from '@/global/device/state'
export { $modal } from '@/global/dialog/modal'
export { $http2 } from '@/global/request/http2'
export { startSession } from '@/global/session/session'
export { forgetSession } from '@/global/visit/end-session'
export { trackPickedPhoto } from '@/global/visit/picks'
export { getClient, startChat } from './client/clients'
export { sortPartners } from './list/chat-list'
export { Chats } from './list/chats'
export { ChatPartner } from './list/partner'
export { ChatThread } from './thread/chat-thread'
export { ChatMessage, findBlockStart } from './thread/message'
export { ConversationPage } from './vtchat/conversation-page'
export { History } from './vtchat/history'
export { VtchatMessage } from './vtchat/message'
