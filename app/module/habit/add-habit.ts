import { changeByGet } from '@/global/request/send'
import { isEmpty } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'

export default formScreen(() => ({
  title: 'Create New Habit',
  fields: [
    {
      name: 'title',
      label: 'Enter your habit here',
      kind: 'title',
      bare: true,
      check: title => isEmpty(title) && 'Habit can not be empty',
    },
  ],
  api: 'goal/habitAdd',
  sending: changeByGet,
  next: '#/app/goal/habits',
}))
