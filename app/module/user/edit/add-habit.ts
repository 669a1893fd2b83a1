import { formScreen } from '@/global/ui/form/form-screen'

/** The form with which mentors add a habit to those that they offer on their profile. */
export default formScreen(() => ({
  title: 'Habits',
  backArrow: true,
  fields: [
    { name: 'title', label: 'Title', placeholder: 'Title', required: 'Title can not be empty.' },
    { name: 'sSummary', label: 'Summary', placeholder: 'Summary' },
    { name: 'photoPath', label: 'Main Photo', kind: 'picture' },
  ],
  api: 'goal/habitAdd',
  file: 'photoPath',
}))
