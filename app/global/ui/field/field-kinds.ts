import { type Component, defineAsyncComponent } from 'vue'
import type { FieldKind } from '@/global/base/form/form-settings'
import ChoiceList from './choice-list.vue'
import { selectAll } from './select-all'
import SelectField from './select-field.vue'
import TextField from './text-field.vue'
import TickField from './tick-field.vue'

/** Keyboards put a blank behind an address that they offer. */
const address = { autocapitalize: 'none', autocorrect: 'off', spellcheck: false, modelModifiers: { trim: true } }

const NumberField = defineAsyncComponent(() => import('./number-field.vue'))

/**
 * The component for each kind of field, and the attributes of its input. Those that the sign-up doesn't need load
 * later: it's the first screen for many, and should open quickly.
 */
export const fieldKinds: Record<FieldKind, [component: Component, input?: object]> = {
  text: [TextField],
  title: [TextField, { rows: 1, grows: true, enterkeyhint: 'next' }],
  long: [TextField, { rows: 4 }],
  markup: [defineAsyncComponent(() => import('./markup-field.vue'))],
  name: [TextField, { class: 'name', autocapitalize: 'words' }],
  // Not with the type "email": browsers change what is typed into such an input.
  email: [TextField, { ...address, inputmode: 'email' }],
  // Nobody sees what is still in it: another try would only be added to that.
  password: [TextField, { type: 'password', autocomplete: 'off', onFocus: selectAll }],
  web: [TextField, { ...address, inputmode: 'url' }],
  phone: [TextField, { inputmode: 'tel' }],
  number: [NumberField],
  amount: [NumberField, { asText: true }],
  choice: [SelectField],
  list: [ChoiceList],
  several: [defineAsyncComponent(() => import('./switch-list.vue'))],
  switch: [defineAsyncComponent(() => import('./switch-field.vue'))],
  tick: [TickField],
  stars: [defineAsyncComponent(() => import('./rating-stars.vue'))],
  date: [defineAsyncComponent(() => import('./date-field.vue'))],
  time: [defineAsyncComponent(() => import('./time-field.vue'))],
  place: [defineAsyncComponent(() => import('./place-field.vue'))],
  picture: [defineAsyncComponent(() => import('./picture-field.vue'))],
  pictures: [defineAsyncComponent(() => import('./pictures-field.vue'))],
}
