import { type ComputedRef, computed, type InjectionKey, inject, provide } from 'vue'
import type { AddTarget } from './add-button.vue'

/** What a screen's plus does, in words: "Create Event". */
interface FirstItem {
  label: string
  to: AddTarget
}

const key: InjectionKey<ComputedRef<FirstItem | undefined>> = Symbol()

/** A list that stays empty on this screen offers it in its middle. */
export const offerFirstItem = (find: () => FirstItem | undefined): void => provide(key, computed(find))

export const useFirstItem = () => inject(key, undefined)
