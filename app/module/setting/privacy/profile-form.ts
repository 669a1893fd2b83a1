import { $http2 } from '@/global/request/http2'
import { Unanswered } from '@/global/request/reply'
import { tryReadList } from '@/global/request/values'
import { $viewer } from '@/global/session/viewer'
import { isUnchosen } from '../choices'
import { settingForm } from '../setting-form'

/**
 * Each form sends its choice as `sentField`. The member's settings have the key of the choice as `keySetting`, and its
 * text, such as "Friends", as `textSetting`. The site sends the possible choices as `optionsField`.
 */
const kinds = {
  view: {
    title: 'Profile View',
    text: 'Who can see your profile?',
    api: 'setting/privacy_view',
    sentField: 'sPrivacy',
    keySetting: 'auth_view',
    textSetting: 'sauth_view',
    optionsField: 'privacy_options',
  },
  comment: {
    title: 'Profile Posting',
    text: 'Who can post on your profile?',
    api: 'setting/privacy_comment',
    sentField: 'sComment',
    keySetting: 'auth_comment',
    textSetting: 'sauth_comment',
    optionsField: 'comment_options',
  },
} as const

/** The form in which members choose who can see their profile, or who can post on it. */
export default settingForm((settings, props: { kind: keyof typeof kinds }) => {
  const { title, text, api, sentField, keySetting, textSetting, optionsField } = kinds[props.kind]
  /** If the response gets lost, the site may have the old choice or the new one. So the form shows neither the next time. */
  const forgetChoice = () =>
    $viewer.update({ setting: { ...$viewer.get('setting'), [keySetting]: undefined, [textSetting]: undefined } })
  return {
    title,
    text,
    load: { api, method: 'get' },
    data: { [sentField]: settings[keySetting] },
    fields: (_data, reply) => [
      {
        name: sentField,
        label: title,
        kind: 'list',
        labelInside: true,
        options: tryReadList(reply.form[optionsField]),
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
