import { type ComputedRef, computed, type InjectionKey, inject, provide } from 'vue'
import type { AddTarget } from './add-button.vue'

/** A button "Create Event", for example, that does the same as the plus in the title bar. */
interface FirstItem {
  label: string
  to: AddTarget
  /** It leads to something that exists already. */
  isLink?: boolean
}

const key: InjectionKey<ComputedRef<FirstItem | undefined>> = Symbol()

/** If a list on this screen is empty, it shows this button. */
export const setEmptyListButton = (find: () => FirstItem | undefined): void => provide(key, computed(find))

export const useFirstItem = () => inject(key, undefined)
