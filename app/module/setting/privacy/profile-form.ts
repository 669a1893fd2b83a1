import { $http2 } from '@/global/request/http2'
import { Unanswered } from '@/global/request/reply'
import { tryReadList } from '@/global/request/values'
import { $viewer } from '@/global/session/viewer'
import { isUnchosen } from '../choices'
import { settingForm } from '../setting-form'

const kinds = {
  view: {
    title: 'Profile View',
    text: 'Who can see your profile?',
    api: 'setting/privacy_view',
    name: 'sPrivacy',
    setting: 'auth_view',
    options: 'privacy_options',
  },
  comment: {
    title: 'Profile Posting',
    text: 'Who can post on your profile?',
    api: 'setting/privacy_comment',
    name: 'sComment',
    setting: 'auth_comment',
    options: 'comment_options',
  },
} as const

/** The form in which members choose who can see their profile, or who can post on it. */
export default settingForm((settings, props: { kind: keyof typeof kinds }) => {
  const { title, text, api, name, setting, options } = kinds[props.kind]
  /** If the response gets lost, the site may have the old choice or the new one. So the form shows neither the next time. */
  const forgetChoice = () =>
    $viewer.update({ setting: { ...$viewer.get('setting'), [setting]: undefined, [`s${setting}`]: undefined } })
  return {
    title,
    text,
    load: { api, method: 'get' },
    data: { [name]: settings[setting] },
    fields: (_data, reply) => [
      {
        name,
        label: title,
        kind: 'list',
        labelInside: true,
        options: tryReadList(reply.form[options]),
        validate: isUnchosen,
        isPrivacy: true,
      },
    ],
    api,
    sendOptions: {
      request: choice =>
        $http2.post(api, choice).catch(error => {
          if (error instanceof Unanswered) forgetChoice()
          throw error
        }),
      toast: 'Settings were successfully saved.',
    },
  }
})
