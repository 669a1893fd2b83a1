import { readList } from '@/global/request/values'
import { Loader } from '@/global/base/load/loader'
import { closeKeyboard } from '@/global/device/state'

interface Emoticon {
  title: string
  /** The picture's address. */
  image: string
  category_id: number | string
}

/** The small pictures that the site offers for texts. Without them the rest works as well. */
export class Emoticons extends Loader<unknown> {
  category = 0
  /** The panel with them is open. */
  isOpen = false

  constructor() {
    super('goal/emoticons', undefined, { isPart: true, quiet: true })
  }

  get list(): Emoticon[] {
    return readList(this.reply)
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
