import { formScreen } from '@/global/ui/form/form-screen'
import { getPrivacyFields } from '@/global/ui/form/privacy-fields'

/** The form that changes who may see a poll, and who may comment on it. */
export default formScreen(({ iPollId }) => ({
  title: 'Edit Poll',
  load: { api: 'poll/detail', method: 'get', data: { iPollId, fields: 'viewOptions,commentOptions,auth' } },
  data: { iPollId },
  fill: ({ auth }) => ({ auth_view: auth?.view, auth_comment: auth?.comment }),
  fields: (_data, choices) => getPrivacyFields(choices),
  api: 'poll/edit',
}))
