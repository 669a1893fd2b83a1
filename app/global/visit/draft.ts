import { effectScope, markRaw, reactive, watch } from 'vue'
import { $globalData } from '@/global/session/global-data'
import { persistInput } from './restore-entered'

const isSame = (a: object, b: object) => JSON.stringify(a) === JSON.stringify(b)
const findWords = (held?: object) => String(Object.values(held ?? {}).find(Boolean) ?? '')

/**
 * What the member is writing about a thing, such as a comment, or to add one, such as a to-do. It belongs to that, and not
 * to the box in which it's written: the box may close, be folded up or stand on another screen, and each has the same. So
 * nothing is lost by leaving, and there is nothing to ask.
 */
export class Draft<T extends object = { text: string }> {
  /** What stands in the box, by the names that the site has for it. */
  readonly held: T
  /** What has left the box, and the site hasn't answered yet. */
  sent: T[] = []
  /** What the site hasn't taken. It's back as soon as the box is empty. */
  refused: T[] = []
  /** What has last come back into the box. It may have arrived, so nothing sends it again by itself. */
  back?: T

  constructor(private readonly start: T) {
    this.held = { ...start }
  }

  get isEmpty(): boolean {
    return isSame(this.held, this.start)
  }
  /** By which the member knows what is on its way. */
  get sendingTexts(): string[] {
    return this.sent.map(findWords)
  }

  /** What stands in the box comes before what waits until that is empty. */
  readAll(): T[] | undefined {
    const all = [...this.sent, ...(this.isEmpty ? [] : [this.held]), ...this.refused]
    return all.length ? all : undefined
  }
  putBack(...all: T[]): void {
    this.refused.push(...all)
    this.refill()
  }
  refill(): void {
    if (!this.isEmpty) return
    this.back = this.refused.shift()
    Object.assign(this.held, this.back)
  }

  /**
   * Leaves the box free for the next one at once. `send` answers whether the site has it. It may be called again before it
   * has ended, also with the same words. Without `anew` these would count as a second tap, and come back into the box.
   *
   *     draft.send(({ text }) => this.send('note/add', { text }, { anew: true }))
   */
  async send(send: (sent: T) => Promise<unknown>): Promise<boolean> {
    // A slow second tap finds the box empty: what it means is on its way.
    if (this.isEmpty && this.sent.length) return false
    const sent = markRaw({ ...this.held })
    this.sent.push(sent)
    Object.assign(this.held, this.start)
    const isTaken = !!(await send(sent))
    this.sent = this.sent.filter(other => other !== sent)
    if (!isTaken) this.putBack(sent)
    return isTaken
  }
}

/** `about` names the thing, and what is written about it. Whoever asks for it gets the same one. */
export function useDraft<T extends object = { text: string }>(
  about: string,
  start = { text: '' } as object as T,
): Draft<T> {
  const place = `draft ${about}`
  const known = $globalData.get<Draft<T>>(place)
  if (known) return known
  const draft = reactive<object>(new Draft(start)) as Draft<T>
  $globalData.set(place, draft)
  const begin = () => {
    watch(
      () => draft.isEmpty,
      () => draft.refill(),
    )
    persistInput({
      place,
      read: () => draft.readAll(),
      write(all) {
        if (!Array.isArray(all)) throw new Error('It has changed')
        draft.putBack(...all)
      },
      isOnItsWay: () => draft.sent.length > 0,
      // The box may be closed by now.
      getWords: () => findWords(draft.held),
    })
  }
  // It doesn't end with the box that has asked first.
  effectScope(true).run(begin)
  return draft
}
