import { readList } from '@/global/request/values'
import { Loader } from '@/global/base/load/loader'
import { closeKeyboard } from '@/global/device/state'

interface Emoticon {
  title: string
  /** The picture's address. */
  image: string
  category_id: number | string
}

/**
 * The emoticons that the site offers for texts, and the state of their panel. If they can't be loaded, the rest of the
 * screen still works.
 */
export class Emoticons extends Loader<unknown> {
  category = 0
  /** The panel with the emoticons is open. */
  isOpen = false

  constructor() {
    super('goal/emoticons', undefined, { staysOnRefusal: true, quiet: true })
  }

  get list(): Emoticon[] {
    return readList(this.reply)
  }

  chooseCategory(category: unknown): void {
    this.category = Number(category)
  }

  /** Opens or closes the panel. Opening it closes the keyboard, because the two together would hide the messages. */
  togglePanel(): void {
    this.isOpen = !this.isOpen
    if (this.isOpen) void closeKeyboard()
  }
  closePanel(): void {
    this.isOpen = false
  }
}
