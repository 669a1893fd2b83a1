import { tryReadList } from '@/global/request/values'
import { formScreen } from '@/global/ui/form/form-screen'
import { readCheckedKeys } from '../choices'

const tryReadActivityTypes = (reply: any) => tryReadList(reply.form.publishTypes_options)

/** The form in which members choose which of their activities appear in the news feed. */
export default formScreen(() => ({
  title: 'Recent Activity',
  backArrow: true,
  text: 'Which of the following things do you want to have published about you in the recent activity feed? Note that changing this setting will only affect future news feed items.',
  load: { api: 'setting/privacy_activity', method: 'get' },
  fill: reply => ({ checkedValues: readCheckedKeys(tryReadActivityTypes(reply)) }),
  fields: (_data, reply) => [
    {
      name: 'checkedValues',
      label: 'Recent Activity',
      kind: 'several',
      labelInside: true,
      options: tryReadActivityTypes(reply),
    },
  ],
  api: 'setting/privacy_activity',
  sendOptions: { toast: 'Your privacy has been updated!' },
}))
