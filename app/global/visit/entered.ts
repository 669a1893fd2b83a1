import { hasInjectionContext, inject, type InjectionKey, onScopeDispose, watch } from 'vue'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { type ChangedFields, trackChangedFields } from './changed-fields'
import { getNestedTexts, isDeviceFile } from './nested-texts'
import { closedInputs, hasUnsavedFile, type InputSource, KeptInput } from './restore-entered'
import { getOpenVisit, whileScreenOpen } from './while-open'

/*
 * What the member has entered stays until the site has it.
 *
 * When a link, the menu or a notification leads away from a form, its texts and choices are kept. They are filled in again
 * as soon as the member opens the same address. The same goes for a form in a window over a screen. Only "Cancel" and going
 * back discard what was entered, and the member is asked first if that is more than a few words, or a photo. For a setting, any
 * change is enough.
 *
 * A form that is being sent is never discarded, because the site may refuse it. Meanwhile, if the member opens the same
 * address to add another item, the form is empty.
 *
 * This file finds out what the member has changed, and when that is discarded. `restore-entered.ts` keeps it once the form
 * has closed, and puts it back, also after the app has ended. A text that belongs to an item and not to a screen, such as
 * a comment, is a `Draft`: `draft.ts`.
 */

/**
 * Anything in which the member enters something: a form, a text box, or a list in which they select rows. `read` returns
 * its content, and `write` puts that back.
 */
interface Input extends Pick<InputSource, 'read' | 'write' | 'isReady' | 'isOnItsWay' | 'isEdit'> {
  /** Unique on its screen, or in its window. */
  name: string
  /** Returns what is kept for `write`, if that needs more than `read` returns. Undefined if there is nothing to keep. */
  store?: () => unknown
  /**
   * For a form, which may still be loading something while it `isOnItsWay`. It calls `markUnsure` by itself, just before it
   * sends its content.
   */
  isPreparedFirst?: true
  /**
   * Whether the member may think that changes are saved at once, as in the phone's own settings. If so, they are asked before
   * any change is discarded, and told when unsaved changes are restored.
   */
  seemsSaved?: () => boolean
}

/** Identifies a window over the screen, by its component and by what that was opened with, such as a group's id. */
export interface WindowName {
  getName: () => string
}
export const windowKey: InjectionKey<WindowName> = Symbol()

/** An input on a screen, or in a window over it. */
interface ScreenInput extends Pick<Input, 'seemsSaved'> {
  /** The number of the visit to its screen. Set when the screen opens. */
  visit?: number
  appWindow?: WindowName
  fields: ChangedFields
  kept: KeptInput
}
const screenInputs = new Set<ScreenInput>()

/**
 * Keeps what the member enters in an input until the site has it. Forms do this by themselves.
 *
 *     keepEntered({
 *       name: 'message',
 *       read: () => text.value,
 *       write: entered => (text.value = entered),
 *       isOnItsWay: () => vm.isProcessing,
 *     })
 */
export function keepEntered(input: Input): ChangedFields {
  const { name, read, isOnItsWay = () => false } = input
  const fields = trackChangedFields(read)
  const source = createSource(input, fields)
  const kept = new KeptInput(source)
  const appWindow = hasInjectionContext() ? inject(windowKey, undefined) : undefined
  const screenInput: ScreenInput = { appWindow, fields, kept, seemsSaved: input.seemsSaved }
  screenInputs.add(screenInput)
  // `true` avoids Vue's warning about a form that is created after a tap, outside of any component.
  onScopeDispose(() => screenInputs.delete(screenInput), true)
  const markSending = () => {
    if (!input.isPreparedFirst) fields.markUnsure()
    kept.markSending()
  }
  watch(isOnItsWay, isSent => isSent && markSending(), { flush: 'sync' })
  whileScreenOpen(() => {
    // The address is read only now: an input that had to load may have been created while another screen was open.
    if (!source.place) {
      screenInput.visit = getOpenVisit()
      source.place = `${location.hash} ${appWindow?.getName() ?? ''} ${name}`
    }
    // A moment later, because `read` and `write` may need what the caller's constructor has yet to set.
    queueMicrotask(() => kept.open())
    return () => queueMicrotask(() => kept.close())
  })
  return fields
}

/** Returns what `KeptInput` needs of an input. Only what the member has changed is kept. */
function createSource(input: Input, fields: ChangedFields): InputSource {
  const { read, write, store = read, isReady = () => true, isOnItsWay } = input
  return {
    // `keepEntered` sets this when the screen opens.
    place: '',
    read: () => (isReady() && fields.isUnsaved() ? store() : undefined),
    write(entered: unknown, isUnsure) {
      // An older version of the app may have stored another type of value. After this error, the member reads the text in an
      // alert. An input with `store` checks the value in its own `write`.
      const current = input.store ? undefined : read()
      if (current !== undefined && getValueType(current) !== getValueType(entered)) throw new Error('It has changed')
      fields.markReturned()
      write(entered)
      // It was sent before, and the site may have it.
      if (isUnsure) fields.markUnsure()
      else if (input.seemsSaved?.()) void $modal.toast(t('Your changes are here again, but not saved yet.'))
    },
    isUnsure: fields.isUnsure,
    isReady,
    isOnItsWay,
    // An input that began with a text from the site edits that text.
    isEdit: input.isEdit ?? fields.hasSavedText,
    // When a newer form at the same address has taken over the content, it no longer counts as entered here.
    onMoved: fields.markMoved,
  }
}

const getValueType = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)

/** Returns the inputs of the open screen and its windows, or only those of one window. */
const getInputsOnScreen = (appWindow?: WindowName) =>
  [...screenInputs].filter(input => input.visit === getOpenVisit() && (!appWindow || input.appWindow === appWindow))

/** Returns the inputs that going back discards. What is being sent isn't among them, because the site may refuse it. */
const getInputsToDiscard = (appWindow?: WindowName) =>
  getInputsOnScreen(appWindow).filter(({ kept }) => !kept.isOnItsWay)

/**
 * If a link in a window over this form has led away from both, the content of the window was kept, too. Finds that content,
 * which is discarded together with the form.
 */
function findInputsInWindows({ appWindow, kept }: ScreenInput): KeptInput[] {
  if (appWindow) return []
  // The `place` of an input on a screen is "ADDRESS WINDOW NAME".
  const [address] = kept.source.place.split(' ')
  return [...closedInputs].filter(({ source, content, isOnItsWay }) => {
    const [otherAddress, windowName] = source.place.split(' ')
    return otherAddress === address && !!windowName && !!content && !isOnItsWay
  })
}

/** Up to this many characters are discarded without a question: about one line. */
const MOST_LOST = 40

const isUri = (text: string) => /^\w+:\S*$/.test(text)

function needsQuestion(input: ScreenInput): boolean {
  if (input.seemsSaved?.() && input.fields.isUnsaved()) return true
  const textsInWindows = findInputsInWindows(input).flatMap(({ content }) => getNestedTexts(JSON.parse(content!.text)))
  // Without `content`, nothing is lost: a newer form at the same address has taken over the texts that are still here.
  const ownTexts = input.kept.content ? input.fields.getAddedTexts() : []
  const added = [...ownTexts, ...textsInWindows]
  // Addresses are long, but were mostly picked or pasted, so they are easily entered again.
  const words = added.filter(text => !isUri(text))
  // A photo from the camera may exist nowhere else, so the member is always asked.
  return added.some(isDeviceFile) || words.join('').length > MOST_LOST
}

/** Discards what was entered on the open screen, or in one window over it. */
export function discardOpenInputs(appWindow?: WindowName): void {
  for (const input of getInputsToDiscard(appWindow)) {
    input.fields.markSaved()
    for (const kept of [input.kept, ...findInputsInWindows(input)]) kept.discard()
  }
}

/**
 * To be called before the member goes back or closes a window. Discards what was entered there, and returns true. If that
 * is much, or a setting, the member is asked first. Returns false if they want to stay.
 */
export async function confirmDiscard(appWindow?: WindowName): Promise<boolean> {
  const isAgreed =
    !getInputsToDiscard(appWindow).some(needsQuestion) ||
    (await $modal.ask('Leave without saving? What you have entered will be lost.'))
  if (isAgreed) discardOpenInputs(appWindow)
  return isAgreed
}

/**
 * To be called before the session ends. Unsaved texts are there again when the member next signs in, but photos aren't. So if
 * there are any, the member is asked whether to go on. Returns false if they don't want to.
 */
export const confirmLosingPhotos = async (): Promise<boolean> =>
  !hasUnsavedFile() || $modal.ask('The photos and videos that you have picked, but not sent, will be lost.')
