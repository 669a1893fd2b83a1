import { formScreen } from '@/global/ui/form/form-screen'
import { getEntryFields } from './entry-fields'

export default formScreen(() => ({
  title: 'New Entry',
  isSheet: true,
  data: { sType: 'journal' },
  fields: getEntryFields(),
  api: 'goal/journalAdd',
  next: '#/app/goal/journals',
}))
