import { type Component, defineAsyncComponent } from 'vue'
import type { FieldKind } from '@/global/base/form/form-settings'
import { selectAll } from './select-all'
import SelectField from './select-field.vue'
import TextField from './text-field.vue'
import TickField from './tick-field.vue'

/** The value is trimmed, because keyboards add a space after an address that they suggest. */
const addressInput = { autocapitalize: 'none', autocorrect: 'off', spellcheck: false, modelModifiers: { trim: true } }

const NumberField = defineAsyncComponent(() => import('./number-field.vue'))

/**
 * The component for each kind of field, and the attributes of its input. Components that the sign-up doesn't need are loaded
 * later, because it's the first screen for many, and should open quickly.
 */
export const fieldKinds: Record<FieldKind, { component: Component; inputProps?: object }> = {
  text: { component: TextField },
  title: { component: TextField, inputProps: { rows: 1, grows: true, enterkeyhint: 'next' } },
  long: { component: TextField, inputProps: { rows: 4 } },
  markup: { component: defineAsyncComponent(() => import('./markup-field.vue')) },
  name: { component: TextField, inputProps: { class: 'name', autocapitalize: 'words' } },
  // The input doesn't have the type "email", because browsers change what is typed into such an input.
  email: { component: TextField, inputProps: { ...addressInput, inputmode: 'email' } },
  // A tap selects the old password. Otherwise the member would add the next try to it, because only dots are visible.
  password: { component: TextField, inputProps: { type: 'password', autocomplete: 'off', onFocus: selectAll } },
  web: { component: TextField, inputProps: { ...addressInput, inputmode: 'url', autocomplete: 'url' } },
  phone: { component: TextField, inputProps: { inputmode: 'tel' } },
  number: { component: NumberField },
  amount: { component: NumberField, inputProps: { asText: true } },
  choice: { component: SelectField },
  list: { component: defineAsyncComponent(() => import('./choice-list.vue')) },
  several: { component: defineAsyncComponent(() => import('./switch-list.vue')) },
  switch: { component: defineAsyncComponent(() => import('./switch-field.vue')) },
  tick: { component: TickField },
  stars: { component: defineAsyncComponent(() => import('./rating-stars.vue')) },
  date: { component: defineAsyncComponent(() => import('./date-field.vue')) },
  time: { component: defineAsyncComponent(() => import('./time-field.vue')) },
  place: { component: defineAsyncComponent(() => import('./place-field.vue')) },
  picture: { component: defineAsyncComponent(() => import('./picture-field.vue')) },
  pictures: { component: defineAsyncComponent(() => import('./pictures-field.vue')) },
}
