import { effectScope, markRaw, reactive } from 'vue'
import { $globalData } from '@/global/session/global-data'
import { keepInput, keepSentText } from './restore-entered'

const haveSameJson = (a: object, b: object) => JSON.stringify(a) === JSON.stringify(b)
const findFirstText = (entered?: object) => String(Object.values(entered ?? {}).find(Boolean) ?? '')

/**
 * A text that the member has begun, such as a comment on an article or the title of a new to-do. It belongs to the article
 * or the planner, and not to the text box: a box on another screen shows the same draft. So nothing is lost when the member
 * leaves, and they needn't be asked. `useDraft` makes one.
 */
export class Draft<T extends object = { text: string }> {
  /** What the text box shows now. The fields have the names that the site's requests use. */
  readonly entered: T
  /** Texts that are being sent. The text box is free for the next one meanwhile. */
  sent: T[] = []
  /**
   * The last text that came back into the text box after it was sent. It may have arrived, so screens must not send it again
   * by themselves.
   */
  returned?: T

  constructor(
    private readonly place: string,
    private readonly start: T,
  ) {
    this.entered = { ...start }
  }

  get isEmpty(): boolean {
    return haveSameJson(this.entered, this.start)
  }
  /** The texts that are being sent, to be shown to the member. */
  get sendingTexts(): string[] {
    return this.sent.map(findFirstText)
  }

  /**
   * Empties the text box at once, and passes what it held to `send`. If that returns false or nothing, the text comes
   * back. The member can send the next text without waiting, even the same one again. `evenIfPending` is needed for that:
   * otherwise a repeated text counts as a second tap on "Send", and isn't sent.
   *
   *     draft.send(({ text }) => this.send('note/add', { text }, { evenIfPending: true }))
   */
  async send(send: (sent: T) => Promise<unknown>): Promise<boolean> {
    // A second tap on "Send" finds the text box empty, because its text is being sent already.
    if (this.isEmpty && this.sent.length) return false
    const sent = markRaw({ ...this.entered })
    this.sent.push(sent)
    this.returned = undefined
    const discard = keepSentText({
      place: this.place,
      // `write` in `useDraft` expects a list.
      read: () => [sent],
      isOnItsWay: () => this.sent.includes(sent),
    })
    Object.assign(this.entered, this.start)
    const isTaken = !!(await send(sent))
    // Must come before the text leaves `sent`: a kept text that is no longer being sent counts as refused, and comes back.
    if (isTaken) discard()
    this.sent = this.sent.filter(other => other !== sent)
    return isTaken
  }
}

/**
 * Returns the draft with the key `about`, or makes a new one. The key says what is written, and about which item, such as
 * "comment article/5". The draft is the same on all screens, and is still there after the app or the session has ended.
 */
export function useDraft<T extends object = { text: string }>(
  about: string,
  start = { text: '' } as object as T,
): Draft<T> {
  const place = `draft ${about}`
  const known = $globalData.get<Draft<T>>(place)
  if (known) return known
  const draft = reactive<object>(new Draft(place, start)) as Draft<T>
  $globalData.set(place, draft)
  const keepDraft = () =>
    keepInput({
      place,
      // A list, because older versions of the app have stored several texts together.
      read: () => (draft.isEmpty ? undefined : [draft.entered]),
      write(texts, wasSent) {
        if (!Array.isArray(texts)) throw new Error('It has changed')
        const [first, ...others] = texts
        draft.returned = wasSent ? first : undefined
        Object.assign(draft.entered, first)
        // Each of the other texts comes back once the text box is empty, like a refused one.
        for (const text of others) keepSentText({ place, read: () => [text] })
      },
      // The text box may be closed, so an alert about this draft has to quote it.
      getWords: () => findFirstText(draft.entered),
    })
  // A detached effect scope: the draft must outlive the component that created it.
  effectScope(true).run(keepDraft)
  return draft
}
