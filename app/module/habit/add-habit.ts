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
      labelInside: true,
      validate: title => isEmpty(title) && 'Habit can not be empty',
    },
  ],
  api: 'goal/habitAdd',
  sendOptions: changeByGet,
  next: '#/app/goal/habits',
}))
