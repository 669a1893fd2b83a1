import { markRaw } from 'vue'
import { shareEntered } from '@/global/visit/restore-entered'
import type { SendOptions } from '@/global/request/send'

const isSame = (a: object, b: object) => JSON.stringify(a) === JSON.stringify(b)
const findWords = (held?: object) => String(Object.values(held ?? {}).find(Boolean) ?? '')

/**
 * What is typed into a `QuickAdd`, by the names that the site has for it. It stays until the site has it, wherever the
 * member goes, and whatever the phone does.
 */
class QuickDraft<T extends object> {
  readonly held: T
  /** What has left the sheet, and the site hasn't answered yet. */
  sent: T[] = []
  /** What the site hasn't taken, while the next one stood in the sheet already. */
  refused: T[] = []

  constructor(private readonly start: T) {
    this.held = { ...start }
  }

  get isEmpty(): boolean {
    return isSame(this.held, this.start)
  }
  /** By which the member knows what is on its way. */
  get sentWords(): string[] {
    return this.sent.map(findWords)
  }

  /** In the order in which it was written. */
  readAll(): T[] | undefined {
    const all = [...this.sent, ...this.refused, ...(this.isEmpty ? [] : [this.held])]
    return all.length ? all : undefined
  }
  putBack([first, ...others]: T[]): void {
    Object.assign(this.held, first)
    this.refused = others
  }

  private take(): T {
    const sent = markRaw({ ...this.held })
    this.sent.push(sent)
    Object.assign(this.held, this.start, this.refused.shift())
    return sent
  }
  private giveBack(sent: T): void {
    if (this.isEmpty) Object.assign(this.held, sent)
    else this.refused.push(sent)
  }

  /**
   * The data and the options of the request that sends it. It leaves the sheet free for the next one at once, or when
   * `complete` has ended, and is back there if the site doesn't take it.
   */
  send(complete?: () => Promise<unknown>): [data: () => Promise<T>, options: SendOptions] {
    let sent: T | undefined
    const data = async () => {
      // Without it, what stands there now is meant, and not in a moment.
      if (complete) await complete()
      sent = this.take()
      return sent
    }
    const end = () => (this.sent = this.sent.filter(other => other !== sent))
    const undo = () => {
      end()
      if (sent) this.giveBack(sent)
    }
    return [data, { on: this, everyTap: true, whenDone: end, undo }]
  }
}
export type { QuickDraft }

/** All visits have the same one. */
export const shareDraft = <T extends object>(name: string, start: T): QuickDraft<T> =>
  shareEntered(name, new QuickDraft(start), draft => ({
    read: () => draft.readAll(),
    write: all => draft.putBack(all),
    isOnItsWay: () => draft.sent.length > 0,
    // It's written in a sheet, which is closed by now.
    getWords: () => findWords(draft.held),
  }))
