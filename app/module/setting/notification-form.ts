import { isSet, readList } from '@/global/request/values'
import { canSilencePushes, arePushesSilenced, setPushesSilent } from '@/global/device/push'
import { plainText } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { readCheckedKeys } from './choices'

const readChoiceGroups = (reply: unknown) =>
  readList(reply)
    .map(({ label, options }) => ({ label: plainText(label), options: readList(options) }))
    .filter(({ options }) => options.length)

/** The form for notifications: which e-mails the site sends, and whether push messages make a sound. */
export default formScreen(() => ({
  title: 'Notification',
  backArrow: true,
  text: 'Which of these do you want to receive email alerts about?',
  load: { api: 'setting/notification', method: 'get' },
  fill: reply => ({
    isSilent: Number(arePushesSilenced()),
    checkedValues: readCheckedKeys(readChoiceGroups(reply).flatMap(({ options }) => options)),
  }),
  fields: (_data, reply) => [
    // Each group of choices is a field, but all of them change the same list.
    ...readChoiceGroups(reply).map(({ label, options }) => ({
      name: 'checkedValues' as const,
      label: ['%s', label] as const,
      kind: 'several' as const,
      options,
    })),
    {
      name: 'isSilent',
      label: 'Disable notification sound',
      heading: 'Sound',
      kind: 'switch',
      show: canSilencePushes(),
    },
  ],
  api: 'setting/notification',
  body: ({ checkedValues }) => ({ checkedValues }),
  // The sound is a setting of the phone. It changes even if the site refuses the other settings.
  beforeSending: ({ isSilent }) => void setPushesSilent(isSet(isSilent)),
  sendOptions: { toast: 'Your settings have been updated!' },
}))
