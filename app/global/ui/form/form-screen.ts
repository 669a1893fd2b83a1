import { defineComponent, h } from 'vue'
import { Form } from '@/global/base/Form'
import type { FormSettings } from '@/global/base/FormSettings'
import FormPage from './form-page.vue'

/** A screen that is nothing but a form. What its address holds comes as `props`; `Form` shows an example. */
export const formScreen = <const N extends string>(getSettings: (props: any) => FormSettings<N>) =>
  defineComponent({
    inheritAttrs: false,
    setup(_props, { attrs }) {
      const form = new Form(getSettings(attrs))
      return () => h(FormPage, { form })
    },
  })
