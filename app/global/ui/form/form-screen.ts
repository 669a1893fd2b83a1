import { defineComponent, h } from 'vue'
import { Form } from '@/global/base/form/form'
import type { FormSettings } from '@/global/base/form/form-settings'
import FormPage from './form-page.vue'

/**
 * Makes a screen that is nothing but a form. For an example, see the comment on `Form`. `props` holds the parameters of the
 * address. With `make`, tests get the form without the screen:
 *
 *     const form = eventForm.make({ id: '7' })
 */
export function formScreen<const N extends string>(getSettings: (props: any) => FormSettings<N>) {
  const screen = defineComponent({
    // The component declares no props, so Vue passes the parameters as `attrs`.
    inheritAttrs: false,
    setup(_props, { attrs }) {
      const form = new Form(getSettings(attrs))
      return () => h(FormPage, { form })
    },
  })
  return Object.assign(screen, { make: (props: object = {}) => new Form(getSettings(props)) })
}
