import { shareEntered } from './restore-entered'

/**
 * What the member is writing about a thing, such as a comment. It belongs to that, and not to the box in which it's
 * written: the box may close, be folded up or stand on another screen, and each has the same text. So nothing is lost by
 * leaving, and there is nothing to ask.
 */
export class Draft {
  text = ''
  /** What has left the box, and the site hasn't answered yet. */
  sent: string[] = []

  /** `gap` stands between two texts in the same box. */
  constructor(private readonly gap = '\n') {}

  /**
   * Leaves the box free for the next one at once. What the site doesn't take is back in it, before what was typed since.
   * `send` answers whether the site has it.
   */
  async send(send: (text: string) => Promise<boolean>): Promise<boolean> {
    const { text } = this
    this.text = ''
    this.sent.push(text)
    const isTaken = await send(text)
    this.sent.splice(this.sent.indexOf(text), 1)
    if (!isTaken) this.putBack(text)
    return isTaken
  }
  putBack(text: string): void {
    this.text = this.join(text, this.text)
  }
  readAll(): string | undefined {
    return this.join(...this.sent, this.text) || undefined
  }
  private join(...texts: string[]): string {
    return texts.filter(Boolean).join(this.gap)
  }
}

/** `about` names the thing, and what is written about it. */
export const findDraft = (about: string, gap?: string): Draft =>
  shareEntered(`draft ${about}`, new Draft(gap), draft => ({
    read: () => draft.readAll(),
    write: text => (draft.text = text),
    isOnItsWay: () => draft.sent.length > 0,
    getWords: () => draft.text,
  }))
