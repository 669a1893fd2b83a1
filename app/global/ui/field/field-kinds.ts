import { type Component, defineAsyncComponent } from 'vue'
import type { FieldKind } from '@/global/base/form/form-settings'
import ChoiceList from './choice-list.vue'
import { selectAll } from './select-all'
import SelectField from './select-field.vue'
import TextField from './text-field.vue'
import TickField from './tick-field.vue'

/** The value is trimmed, because keyboards add a space after an address that they suggest. */
const address = { autocapitalize: 'none', autocorrect: 'off', spellcheck: false, modelModifiers: { trim: true } }

const NumberField = defineAsyncComponent(() => import('./number-field.vue'))

/**
 * The component for each kind of field, and the attributes of its input. Components that the sign-up doesn't need are loaded
 * later, because it's the first screen for many, and should open quickly.
 */
export const fieldKinds: Record<FieldKind, [component: Component, input?: object]> = {
  text: [TextField],
  title: [TextField, { rows: 1, grows: true, enterkeyhint: 'next' }],
  long: [TextField, { rows: 4 }],
  markup: [defineAsyncComponent(() => import('./markup-field.vue'))],
  name: [TextField, { class: 'name', autocapitalize: 'words' }],
  // The input doesn't have the type "email", because browsers change what is typed into such an input.
  email: [TextField, { ...address, inputmode: 'email' }],
  // A tap selects the old password. Otherwise the member would add the next try to it, because only dots are visible.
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
