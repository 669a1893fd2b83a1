import { hasInjectionContext, inject, type InjectionKey, onScopeDispose, shallowReactive, watch } from 'vue'
import { $modal } from '@/global/dialog/modal'
import {
  findWindowInput,
  getNestedTexts,
  hasUnsavedFile,
  isDeviceFile,
  KeptInput,
  type LastingInput,
} from './restore-entered'
import { visits, whileScreenOpen } from './while-open'

/*
 * What the member has entered stays until the site has it.
 *
 * When a link, the menu or a notification leads away from a form, its texts and choices are kept. They are filled in again
 * as soon as the member opens the same address. The same goes for a form in a window over a screen. Only "Cancel" and going
 * back discard what was entered, and the member is asked first if that is more than a few words, or a photo.
 *
 * A form that is being sent is never discarded, because the site may refuse it. Meanwhile, if the member opens the same
 * address to add another item, the form is empty.
 *
 * This file finds out what the member has changed, and when that is discarded. `restore-entered.ts` keeps it once the form
 * has closed, and puts it back, also after the app has ended. A text that belongs to an item and not to a screen, such as
 * a comment, is a `Draft`: `draft.ts`.
 */

/** Anything in which the member enters something: a form, a text box, or a list in which they select rows. */
interface Input extends Pick<LastingInput, 'read' | 'write' | 'isReady' | 'isOnItsWay' | 'isChange'> {
  /** Unique on its screen, or in its window. */
  name: string
  /** Returns what `write` needs, if that's more than `read` returns. Undefined if there is nothing to keep. */
  store?: () => unknown
}

/** The content of an input, by field. A text or a number is in a single field `value`. */
type Fields = Record<string, unknown>

/** The state of an `Input`, from the call of `keepEntered` until its screen or window is destroyed. */
interface TrackedInput extends Required<Pick<Input, 'read' | 'isOnItsWay'>> {
  /** The visit of its screen: see `visits`. */
  visit?: number
  /** The address of its screen. */
  address: string
  appWindow?: WindowName
  /** The content that doesn't count as entered: what the site has, or what a new form begins with. */
  saved?: Fields
  markSaved: () => void
  /** Fields that were sent. The site may have the old value or the new one, so `getChangedFields` includes them. */
  unsure: string[]
  /** The member has discarded the content. So nothing is kept when the input closes, unless they change it again first. */
  isDiscarded?: boolean
}

interface Entered {
  /** To be called when the site has the content, or the app has filled it in. After that, only changes count as entered. */
  markSaved: () => void
  /** The content has changed since `markSaved`. */
  isUnsaved: () => boolean
  /**
   * The site surely has the current content. That isn't the case if the member has changed A to B, and back to A while
   * B is still being sent. Then A must be sent again, although `isUnsaved` returns false.
   */
  isSaved: () => boolean
  /** If the content is an object: the fields for which the site has another value, or may have one. */
  getChangedFields: () => string[]
  /** If the content is an object: the values that the site surely has in its fields. Others are left out. */
  getSavedValues: () => Fields
  /** Like `markSaved`, but only for some fields, with the values that the site has in them now. */
  markReloaded: (values: Fields) => void
}

/** Identifies a window over the screen, by its component and by what that was opened with, such as a group's id. */
export interface WindowName {
  getName: () => string
}
export const windowKey: InjectionKey<WindowName> = Symbol()

const trackedInputs = new Set<TrackedInput>()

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
export function keepEntered(input: Input): Entered {
  const { name, read, write, store = read, isReady = () => true, isOnItsWay = () => false } = input
  const appWindow = hasInjectionContext() ? inject(windowKey, undefined) : undefined
  /** What `tracked.saved` is again if the content comes back after it had moved to another input. */
  let savedBeforeMove: Fields | undefined
  const ignoreContent = () => {
    tracked.saved = copyFields(read())
    tracked.unsure = []
  }
  const markSaved = () => {
    ignoreContent()
    savedBeforeMove = tracked.saved
  }
  const tracked: TrackedInput = shallowReactive({ read, isOnItsWay, markSaved, unsure: [], address: '', appWindow })
  trackedInputs.add(tracked)
  // With `true`, Vue doesn't warn if there is no scope.
  onScopeDispose(() => trackedInputs.delete(tracked), true)
  const markUnsure = () => void (tracked.unsure = getChangedFields(tracked))

  const lasting: LastingInput = {
    place: '',
    read: () => (isReady() && isUnsaved(tracked) ? store() : undefined),
    write(entered: unknown, isUnsure) {
      const current = read()
      const hasOtherType = current !== undefined && getValueType(current) !== getValueType(entered)
      // An older version of the app may have stored another type of value.
      if (hasOtherType && !input.store) throw new Error('It has changed')
      tracked.saved = savedBeforeMove
      write(entered)
      if (isUnsure) markUnsure()
    },
    isUnsure: () => tracked.unsure.length > 0,
    // Once the member has discarded the content, the input is about to close. So no other content is put back into it.
    isReady: () => isReady() && !tracked.isDiscarded,
    isOnItsWay,
    // If there was a text from the start, the member is editing what the site has.
    isChange: input.isChange ?? (() => getNestedTexts(tracked.saved).length > 0),
    // The content is now in another input. If this screen still exists, the content here no longer counts as unsaved.
    onMoved: ignoreContent,
  }
  const kept = new KeptInput(lasting)
  const onSent = () => {
    markUnsure()
    kept.markSent()
  }
  watch(isOnItsWay, isSent => isSent && onSent(), { flush: 'sync' })
  whileScreenOpen(() => {
    tracked.isDiscarded = false
    // The address is read only now: an input that had to load may have been created while another screen was open.
    if (!lasting.place) {
      tracked.address = location.hash
      tracked.visit = visits.value[0]
      lasting.place = `${tracked.address} ${appWindow?.getName() ?? ''} ${name}`
    }
    // Begins a moment later, because `read` and `write` may need what the caller's constructor has yet to set.
    queueMicrotask(() => kept.open())
    return () => {
      const isDiscarded = tracked.isDiscarded && !isUnsaved(tracked)
      queueMicrotask(() => kept.close(isDiscarded))
    }
  })
  return {
    markSaved,
    isUnsaved: () => isUnsaved(tracked),
    isSaved: () => !getChangedFields(tracked).length,
    getChangedFields: () => getChangedFields(tracked),
    getSavedValues: () =>
      Object.fromEntries(Object.entries(tracked.saved ?? {}).filter(([name]) => !tracked.unsure.includes(name))),
    markReloaded(values) {
      tracked.saved = savedBeforeMove = copyFields({ ...tracked.saved, ...values })
    },
  }
}

const getValueType = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)
const toFields = (value: any): Fields => (value && typeof value === 'object' ? value : { value })
/** Returns a copy that stays the same when the member goes on writing. */
const copyFields = (value: unknown): Fields => JSON.parse(JSON.stringify(toFields(value)))
/** In a list, undefined becomes null. So a field that the site has left out is the same as an empty one. */
const toComparable = (value: unknown) => JSON.stringify([value])

/** Returns all fields, with whether they differ from the saved ones. */
function compareFields({ read, saved = {} }: TrackedInput): { name: string; isEdited: boolean }[] {
  const entered = toFields(read())
  const isEdited = (name: string) => toComparable(entered[name]) !== toComparable(saved[name])
  return Object.keys({ ...saved, ...entered }).map(name => ({ name, isEdited: isEdited(name) }))
}

/** Returns the fields that differ from the saved ones, and those for which the site may have another value: `unsure`. */
function getChangedFields(tracked: TrackedInput): string[] {
  const changed = compareFields(tracked).filter(({ name, isEdited }) => isEdited || tracked.unsure.includes(name))
  return changed.map(({ name }) => name)
}

/** Fields that were sent, and not changed since, don't count here. */
function isUnsaved(tracked: TrackedInput): boolean {
  // Until the first `markSaved`, any text counts as entered.
  if (!tracked.saved) return getNestedTexts(tracked.read()).length > 0
  return compareFields(tracked).some(({ isEdited }) => isEdited)
}

/** Up to this many characters are discarded without a question: about one line. */
const MOST_LOST = 40

const isUri = (text: string) => /^\w+:\S*$/.test(text)

function getAddedTexts({ read, saved }: TrackedInput): string[] {
  const savedTexts = getNestedTexts(saved)
  return getNestedTexts(read()).filter(text => !savedTexts.includes(text))
}

/**
 * Returns what was entered in windows over this form, and kept when a link led away from them. It's discarded together with
 * the form. An input that is itself in a window has no such windows.
 */
const findInputInWindows = ({ address, appWindow }: TrackedInput) => (appWindow ? [] : findWindowInput(address))

function wouldLoseMuch(tracked: TrackedInput): boolean {
  if (tracked.isOnItsWay()) return false
  const added = [
    ...getAddedTexts(tracked),
    ...findInputInWindows(tracked).flatMap(({ entered }) => getNestedTexts(entered)),
  ]
  const words = added.filter(text => !isUri(text))
  // A photo from the camera may exist nowhere else, so the member is always asked.
  return added.some(isDeviceFile) || words.join('').length > MOST_LOST
}

/** Returns the inputs of the open screen and its windows, or only those of one window. */
const getOpenInputs = (appWindow?: WindowName) =>
  [...trackedInputs].filter(
    tracked => tracked.visit === visits.value[0] && (!appWindow || tracked.appWindow === appWindow),
  )

/** Whether there is unsaved input on the open screen, or in a window over it. */
export const hasUnsavedInput = (): boolean => getOpenInputs().some(isUnsaved)

/** Discards what was entered on the open screen, or in one window over it. What is being sent stays: it may be refused. */
export function discardInput(appWindow?: WindowName): void {
  for (const tracked of getOpenInputs(appWindow)) {
    if (tracked.isOnItsWay()) continue
    tracked.markSaved()
    tracked.isDiscarded = true
    for (const { discard } of findInputInWindows(tracked)) discard()
  }
}

/**
 * To be called before the member goes back or closes a window. Discards what was entered there, and returns true. If much
 * would be lost, the member is asked first. Returns false if they want to stay.
 */
export async function confirmLeaving(appWindow?: WindowName): Promise<boolean> {
  const isAgreed =
    !getOpenInputs(appWindow).some(wouldLoseMuch) ||
    (await $modal.ask('Leave without saving? What you have entered will be lost.'))
  if (isAgreed) discardInput(appWindow)
  return isAgreed
}

/**
 * To be called before the session ends. Unsaved texts are there again when the member next signs in, but photos aren't. So if
 * there are any, the member is asked whether to go on. Returns false if they don't want to.
 */
export const confirmLosingPhotos = async (): Promise<boolean> =>
  !hasUnsavedFile() || $modal.ask('The photos and videos that you have picked, but not sent, will be lost.')
