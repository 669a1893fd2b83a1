import { settingForm } from '../setting-form'

export default settingForm(({ search }) => ({
  title: 'Search Settings',
  data: { search },
  fields: [
    {
      name: 'search',
      label: 'Do not display me in searches, browsing members, or the Online Members list',
      kind: 'switch',
    },
  ],
  api: 'setting/privacy_browse',
  sendOptions: { toast: 'Your changes have been saved' },
}))
