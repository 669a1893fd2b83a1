import { shallowRef } from 'vue'
import { getNestedTexts } from './nested-texts'

/** The content of an input, by field. A text or a number is in a single field `value`. */
type Fields = Record<string, unknown>

const toFields = (value: any): Fields => (value && typeof value === 'object' ? value : { value })
/** Returns a copy that stays the same when the member goes on writing. */
const copyFields = (value: unknown): Fields => JSON.parse(JSON.stringify(toFields(value)))
/** In a list, undefined becomes null. So a field that the site has left out is the same as an empty one. */
const toComparable = (value: unknown) => JSON.stringify([value])

export type ChangedFields = ReturnType<typeof trackChangedFields>

/**
 * Finds out what the member has changed in an input, such as a form, by comparing its content with what the site has. `read`
 * returns the content.
 */
export function trackChangedFields(read: () => unknown) {
  /** What the site has, or what a new form begins with. Undefined until the first `markSaved`. */
  const saved = shallowRef<Fields>()
  /** Fields that were sent since the last `markSaved`. The site may have the old value or the new one. */
  const unsure = shallowRef<string[]>([])
  /** The content that a newer form at the same address has taken over. It's still here, but no longer counts as entered. */
  const moved = shallowRef<Fields>()

  function getDifferentFields(): string[] {
    const entered = toFields(read())
    const known = moved.value ?? saved.value ?? {}
    const isDifferent = (name: string) => toComparable(entered[name]) !== toComparable(known[name])
    return Object.keys({ ...known, ...entered }).filter(isDifferent)
  }
  /** Returns the fields for which the site has another value, or may have one. */
  const getChangedFields = (): string[] => [...new Set([...getDifferentFields(), ...unsure.value])]

  return {
    getChangedFields,
    /** To be called when the site has the content, or the app has filled it in. After that, only changes count as entered. */
    markSaved() {
      saved.value = copyFields(read())
      unsure.value = []
      moved.value = undefined
    },
    /** Like `markSaved`, but only for some fields, with the values that the site has in them now. */
    markReloaded(values: Fields) {
      saved.value = copyFields({ ...saved.value, ...values })
      // The caller also puts these values into the content, where they must not count as entered.
      if (moved.value) moved.value = copyFields({ ...moved.value, ...values })
    },
    /**
     * Whether the member has changed something since `markSaved`. Before that, any text counts as entered. Unlike
     * `getChangedFields`, this ignores a field that was sent and has its old value again.
     */
    isUnsaved(): boolean {
      if (!saved.value && !moved.value) return getNestedTexts(read()).length > 0
      return getDifferentFields().length > 0
    },
    /** Returns the values that the site surely has in its fields. Others are left out. */
    getSavedValues: (): Fields =>
      Object.fromEntries(Object.entries(saved.value ?? {}).filter(([name]) => !unsure.value.includes(name))),
    /** Returns the texts that aren't among those that the site has. */
    getAddedTexts(): string[] {
      const savedTexts = getNestedTexts(saved.value)
      return getNestedTexts(read()).filter(text => !savedTexts.includes(text))
    },
    hasSavedText: (): boolean => getNestedTexts(saved.value).length > 0,

    /** To be called when the content is being sent. Until `markSaved`, nobody knows whether the site has it. */
    markUnsure: () => void (unsure.value = getChangedFields()),
    isUnsure: (): boolean => unsure.value.length > 0,
    /** To be called when a newer form has taken over the content. */
    markMoved() {
      moved.value = copyFields(read())
      unsure.value = []
    },
    /** To be called when content is put back, so that it counts as entered here again. */
    markReturned: () => void (moved.value = undefined),
  }
}
