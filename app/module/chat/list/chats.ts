import { watch } from 'vue'
import { isNavigationFailure, NavigationFailureType } from 'vue-router'
import { BrowseController } from '@/global/base/list/browse-controller'
import { type Id, isSameId } from '@/global/request/values'
import { whileScreenOpen } from '@/global/visit/while-open'
import { closeKeyboard } from '@/global/device/state'
import { type Action, openModal } from '@/global/dialog/overlay'
import { toAddress } from '@/global/navigation/address'
import { router } from '@/global/navigation/router'
import type { ChatClient } from '../client/chat-client'
import { ChatList } from './chat-list'
import type { ChatPartner } from './partner'

/** The start screen of a chat. It lists the partners, opens their conversations, and has the chat's settings. */
export class Chats extends BrowseController<ChatList> {
  /** The partner whose row is highlighted: at first the one in the address, later the one whose conversation was open last. */
  currentId: Id

  constructor(
    readonly client: ChatClient,
    chatId?: string,
  ) {
    super({ title: 'Chat', list: new ChatList(client), search: { placeholder: 'Search friends' } })
    // The search panel changes the list's own `search`, so the list is filtered while the member types.
    this.draft = this.list.search
    this.searched = this.list.search
    this.currentId = chatId
    if (client.kind.status.isPolled) void client.updateStatus()
    if (!client.kind.hasScreens) this.openChatsAutomatically(chatId)
  }

  /** Opens the conversation in the address, in a window over the list. */
  private openChatsAutomatically(chatId?: string): void {
    watch(this.client.getCurrent, id => {
      if (id) this.currentId = id
    })
    const showFirst = (isListLoaded: boolean) => {
      if (isListLoaded) this.showChatById(chatId)
    }
    watch(() => !this.list.isFirstLoad, showFirst, { immediate: true })
    // The badge for new messages may lead to the address that is already open. The router does nothing then, so the
    // conversation must be opened here.
    const showAgain = (_to: unknown, _from: unknown, failure: unknown) => {
      if (isNavigationFailure(failure, NavigationFailureType.duplicated)) this.showChatById(chatId)
    }
    whileScreenOpen(() => router.afterEach(showAgain))
  }

  override onSearch(): void {
    void closeKeyboard()
  }

  /** Opens a conversation. If the partner isn't in the list, only removes them from the unread ones. */
  showChatById(id: unknown): void {
    const partner = this.list.items.find(partner => isSameId(partner.getId(), id))
    if (partner) void this.showChat(partner)
    // Otherwise the badge would go on counting a conversation that can't be opened.
    else this.client.removeUnread(id)
  }

  async showChat(partner: ChatPartner): Promise<void> {
    const { client } = this
    if (client.kind.hasScreens) return this.goToPage(toAddress(client.kind.name, partner.getId()))
    await openModal(() => import('../thread/conversation.vue'), { client, partner })
  }

  isStatusKnown(): boolean {
    return !this.client.kind.status.isPolled || this.client.isStatusSettled
  }

  /** Opens the menu with the member's status and the settings for new messages. */
  onChatSetting(): Promise<void> {
    const { client } = this
    const { getOffers } = client.kind.status
    const isVibrationOn = client.isVibrationOn()
    const offers = getOffers(client.status).map(({ text, status }): Action => ({
      text,
      chosen: status === client.status,
      run: () => client.changeStatus(status),
    }))
    return this.openSheet([
      ...offers,
      {
        text: client.isMuted ? 'Unmute Notification' : 'Mute Notification',
        run: () => client.setMuteNotification(!client.isMuted),
      },
      {
        text: isVibrationOn ? 'Disable Vibration' : 'Enable Vibration',
        run: () => client.setVibration(!isVibrationOn),
      },
    ])
  }
}
