import { computed, shallowReactive, shallowRef, watch } from 'vue'
import { hasRestoredPhoto } from '@/global/device/taken-photo'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { cutText, escapeHTML, ensurePlainText } from '@/global/text/markup'
import { getNestedTexts, isDeviceFile, PENDING_FILE } from './nested-texts'
import { isPhotoExpected, waitForExpectedPhotos } from './picks'
import { sessionBegins } from '@/global/session/session'
import { $viewer } from '@/global/session/viewer'
import { type Kept, startStoring, type StoredSource } from './stored-entered'

/*
 * Keeps what the member was entering when a form or a text box closes, and puts it back when the same one opens again.
 *
 * - An input is a form, a text box or a selection. Its `place` is a key for what it belongs to, such as an address or the
 *   item that a comment is about.
 * - A closed input keeps its content until an input with the same place is open and empty. Then the content moves there,
 *   photos included.
 * - While a closed input is being sent, its content stays there, because the site may refuse it. Only an edit moves even then,
 *   or else the member would see the old text. If they discard the edit, the closed input gets back what it's sending.
 *
 * `stored-entered.ts` also stores the content of all inputs, a second after the last letter. So everything but videos is
 * there again after the app has ended, and everything but videos and photos after the session has. If a text was just being
 * sent at that time, an alert says that it may have arrived.
 */

/**
 * Thrown by `write` if the audience that was chosen for a text is no longer an option. Nobody else must get to see the text,
 * so the member reads it in an alert. It's the error's message.
 */
export class AudienceGone extends Error {}

/** How the content of an input is read and put back. */
export interface InputSource {
  /**
   * A key for what the input belongs to, such as an item's comments. The next input with the same key gets the content. On a
   * screen, the key begins with the address and a space.
   */
  place: string
  /** Returns its content. Without passwords, because the content is stored. Undefined if there is nothing to keep. */
  read: () => unknown
  /**
   * Puts back what `read` returned earlier. If the app was restarted since, there is null in place of each file that is
   * gone. If the content no longer fits, this must throw before it changes anything.
   */
  write: (entered: any, isUnsure?: boolean) => void
  /** True if the site may have the content, or a part of it, because it was sent before. */
  isUnsure?: () => boolean
  /** False while nothing can be put back into the input, because it's still loading. */
  isReady?: () => boolean
  /** True while the content is being sent to the site. */
  isOnItsWay?: () => boolean
  /**
   * True if the input edits something that the site already has. If it opens again while the last edit is still being sent,
   * it shows that edit, and not the old text.
   */
  isEdit?: () => boolean
  /** Returns a text to quote in alerts about the content. Needed if the member may not see the input at that time. */
  getWords?: () => string
  /** True if the input itself shows that a photo is missing after a restart of the app. Otherwise, an alert says so. */
  showsLostFiles?: true
  /** Called once the next input with the same place has taken over the content, so this one needn't keep it any more. */
  onMoved?: () => void
}

// An input is in one of these two sets at most. What a closed input holds waits for the next input with the same place.
const openInputs = shallowReactive(new Set<KeptInput>())
export const closedInputs = shallowReactive(new Set<KeptInput>())

const getAllInputs = () => [...openInputs, ...closedInputs]

/** Shows an alert with texts that no longer fit into any input, for example after an update of the app or the site. */
export function alertLostText(entered: unknown): void {
  // Texts without a space are left out. They are ids, or single words that are easily typed again.
  const sentences = getNestedTexts(entered).filter(text => /\S\s+\S/.test(text))
  if (!sentences.length) return
  const text = sentences.map(ensurePlainText).join(' ')
  void $modal.alert(t('This can no longer be entered here: “%s”', escapeHTML(text)))
}

const hasFile = ({ text }: Kept) => getNestedTexts(JSON.parse(text)).some(isDeviceFile)

/** Finds a closed input with this place whose content can be put back now. */
export function findRestorableInput(place: string): KeptInput | undefined {
  // Nothing is put back while a photo is loading. If the photo belongs to a closed input, the text would come back without
  // it. If it belongs to the open input, it would replace the photo that was put back.
  if (isPhotoExpected()) return
  return [...closedInputs].find(({ source, content, isOnItsWay }) => {
    if (source.place !== place || !content) return false
    if (!isOnItsWay) return true
    // With a photo, another form would upload that a second time.
    return source.isEdit?.() && !hasFile(content)
  })
}

/**
 * Puts kept content into an open input. Returns false if it doesn't fit there any more. The member then reads it in an
 * alert.
 */
function tryWriteContent(input: InputSource, kept: Kept): boolean {
  try {
    // The site will soon have what `isOnItsWay`. Then that must not be taken for a change made elsewhere.
    input.write(JSON.parse(kept.text), kept.isUnsure || kept.isOnItsWay)
    return true
  } catch (error) {
    console.warn(input.place, error)
    if (error instanceof AudienceGone)
      void $modal.alert(
        t('Who may see this can no longer be chosen as before. Your text was: “%s”', escapeHTML(error.message)),
      )
    else alertLostText(JSON.parse(kept.text))
    return false
  }
}

function alertPossibleArrival(input: InputSource): void {
  const words = cutText(ensurePlainText(input.getWords?.()), 60)
  void $modal.alert(
    words
      ? t('“%s” was being sent when the app or your session ended. It may have arrived already.', escapeHTML(words))
      : t('This was being sent when the app or your session ended. It may have arrived already.'),
  )
}

/** An input of which the app keeps the text. It may be open or closed, or only its stored content is left. */
export class KeptInput {
  /**
   * The text that was put back into this input, and the `content` from which it came. Until the member changes the text, that
   * content is stored again as it was, so the next start of the app shows the same alerts. `content` is undefined if the text
   * came from a `sender`. Then the sender's own content counts, which is gone once the site has accepted it.
   */
  private readonly restored = shallowRef<{ text: string; content?: Kept }>()
  /** The closed input that was sending the text while it moved here. The member may have changed the text since. */
  private sender?: KeptInput
  private isDiscarded = false
  /** Ends the search for closed inputs whose content can be put into this one. */
  private stopRestoring = () => {}
  private readonly computedContent = computed(() => {
    const { place, read, isUnsure } = this.source
    const text = JSON.stringify(read())
    if (text === undefined) return
    const restored = this.restored.value
    if (text === restored?.text) return restored.content ?? this.sender?.content
    return { place, text, isUnsure: !!isUnsure?.(), isOnItsWay: this.isSending, lacksFile: false, time: Date.now() }
  })

  /** `stored` is the content if the app or the session has ended since the input was open. */
  constructor(
    readonly source: InputSource,
    readonly stored?: Kept,
  ) {}

  /**
   * What the input holds now. Undefined if there is nothing to keep, because it's empty or saved. It's computed, so it's read
   * again only after a change.
   */
  get content(): Kept | undefined {
    return this.stored ?? this.computedContent.value
  }
  private get isSending(): boolean {
    return !!this.source.isOnItsWay?.()
  }
  /** Whether the content is being sent, by this input or by the one from which it has moved here. */
  get isOnItsWay(): boolean {
    return this.isSending || (!!this.sender?.isSending && this.content === this.sender.content)
  }

  /** To be called when the input opens, also when it opens again. Puts back what was kept for it. */
  open(): void {
    this.isDiscarded = false
    closedInputs.delete(this)
    openInputs.add(this)
    if (this.isOnItsWay) return
    const restore = (closed?: KeptInput) => closed && this.restoreFrom(closed)
    // There may be something to put back only later, for example when the site refuses what a closed input was sending.
    this.stopRestoring = watch(() => this.findInputToRestore(), restore, { immediate: true })
  }

  /** To be called when the content is being sent. */
  markSending(): void {
    // Nothing more is put back into a form that was sent. It usually closes then, and what was put back would be lost.
    this.stopRestoring()
    // Has `content` computed anew, which then says that it's being sent.
    this.restored.value = undefined
  }

  /** To be called when the member discards the content, which usually closes the input. */
  discard(): void {
    this.stopRestoring()
    this.isDiscarded = true
    closedInputs.delete(this)
    if (this.sender?.isSending) closedInputs.add(this.sender)
  }

  /** To be called when the input closes. Keeps its content, unless the session has ended. */
  close(): void {
    this.stopRestoring()
    // An empty input is kept, too, because its photo may still be loading. After `discard`, it's kept only if the member has
    // stayed on the screen and entered something new.
    const isKept = !this.isDiscarded || !!this.content
    if (openInputs.delete(this) && isKept) closedInputs.add(this)
    // While a photo is loading, nothing can be put back. This ends that after a minute.
    void waitForExpectedPhotos()
  }

  /** Finds the closed input whose content can be put into this one now. */
  private findInputToRestore(): KeptInput | undefined {
    if (!openInputs.has(this) || this.source.isReady?.() === false) return
    const closed = findRestorableInput(this.source.place)
    // `content` is read last, because Vue repeats this search after each change of what it has read, and a text changes with
    // each letter.
    if (closed && !this.content) return closed
  }

  /** Moves the content of a closed input into this one. */
  private restoreFrom(closed: KeptInput): void {
    const kept = closed.content!
    const isBeingSent = closed.isOnItsWay
    closedInputs.delete(closed)
    this.sender = closed.isSending ? closed : closed.sender
    if (!isBeingSent) closed.source.onMoved?.()
    // Checked before `write`, which may already take the photo that Android has restored.
    const lacksNewPhoto = kept.text.includes(PENDING_FILE) && !hasRestoredPhoto()
    const lacksFile = !!closed.stored && (kept.lacksFile || lacksNewPhoto)
    if (!tryWriteContent(this.source, kept)) return
    // The input may return the text in a slightly different form than it was kept.
    const text = JSON.stringify(this.source.read())
    this.restored.value = { text, content: isBeingSent ? undefined : { ...kept, text } }
    if (closed.stored?.isOnItsWay) alertPossibleArrival(this.source)
    if (lacksFile && !this.source.showsLostFiles)
      void $modal.alert(t('What you entered is here again, but its photo or video is missing.'))
  }
}

/**
 * Keeps the content of an input that opens only once. Returns the function to call when it closes. For an input on a screen,
 * `keepEntered` does all this.
 */
export function keepInput(source: InputSource): () => void {
  const input = new KeptInput(source)
  input.open()
  return () => input.close()
}

/**
 * Keeps a text that is being sent while its text box is free for the next one. If the site refuses it, the text box takes it
 * back. Returns the function to call once the site has it.
 */
export function keepSentText(sent: Omit<InputSource, 'write'>): () => void {
  const input = new KeptInput({ ...sent, write() {}, isUnsure: () => true })
  closedInputs.add(input)
  return () => closedInputs.delete(input)
}

/** Whether a photo or a video would be lost with the session. */
export const hasUnsavedFile = (): boolean => getAllInputs().some(({ content }) => content && hasFile(content))

/**
 * Removes closed inputs without content. Those that may still get some stay: a photo may be loading, and a text that the site
 * refuses returns to its text box.
 */
function removeEmptyClosedInputs(): void {
  if (isPhotoExpected()) return
  for (const input of closedInputs) if (!input.content && !input.isOnItsWay) closedInputs.delete(input)
}

const source: StoredSource = {
  replaceAll(stored) {
    openInputs.clear()
    closedInputs.clear()
    for (const kept of stored) closedInputs.add(new KeptInput({ place: kept.place, read() {}, write() {} }, kept))
  },
  read() {
    removeEmptyClosedInputs()
    // Only what was entered before the start of the app gets older. What was on the screen since then doesn't expire.
    const renew = (content: Kept) => ({ ...content, time: Date.now() })
    const all = getAllInputs().flatMap(({ content, stored }) => stored ?? (content ? renew(content) : []))
    // The member had entered what is being sent before the rest. So it comes first, and is put back first.
    return all.sort((a, b) => Number(b.isOnItsWay) - Number(a.isOnItsWay))
  },
  countSent: () => getAllInputs().filter(({ isOnItsWay }) => isOnItsWay).length,
}
// While somebody signs up, there may be a session without a member, for which nothing can be stored.
sessionBegins.add(() => $viewer.isKnown() && startStoring(source))
