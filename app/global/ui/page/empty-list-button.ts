import { type ComputedRef, computed, type InjectionKey, inject, provide } from 'vue'
import type { AddTarget } from './add-button.vue'

/** A button for an empty list, such as "Create Event". It does the same as the plus in the title bar. */
interface EmptyListButton {
  label: string
  to: AddTarget
  /** The button leads to something that exists already, so it has no plus icon. */
  isLink?: boolean
}

const key: InjectionKey<ComputedRef<EmptyListButton | undefined>> = Symbol()

/** Sets the button that the lists on this screen show while they are empty. */
export const setEmptyListButton = (getButton: () => EmptyListButton | undefined): void =>
  provide(key, computed(getButton))

export const useEmptyListButton = () => inject(key, undefined)
