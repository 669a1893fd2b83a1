import { readList } from '@/global/base/item/values'
import { BaseController } from '@/global/base/base-controller'
import { closeKeyboard } from '@/global/device/state'

interface Emoticon {
  title: string
  /** The picture's address. */
  image: string
  category_id: number | string
}

/** The small pictures that the site offers for texts. Without them the rest works as well. */
export class Emoticons extends BaseController {
  list: Emoticon[] = []
  isReady = false
  category = 0
  /** The panel with them is open. */
  isOpen = false

  constructor() {
    super()
    void this.load()
  }

  private async load(): Promise<void> {
    const reply = await this.send('goal/emoticons', undefined, { method: 'get', quiet: true })
    this.list = readList<Emoticon>(reply)
    this.isReady = true
  }

  choose(category: unknown): void {
    this.category = Number(category)
  }

  /** The keyboard and the panel would leave no room for what is being answered. */
  toggle(): void {
    this.isOpen = !this.isOpen
    if (this.isOpen) void closeKeyboard()
  }
  close(): void {
    this.isOpen = false
  }
}
