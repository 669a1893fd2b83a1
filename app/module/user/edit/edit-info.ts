import { isSet } from '@/global/request/values'
import { $viewer } from '@/global/session/viewer'
import { unescapeHTML } from '@/global/text/markup'
import { isEmpty } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'
import GoalFooter from '@/module/core/footer/goal-footer.vue'
import { readProfilePicture } from './read-profile-picture'
import ProfilePhoto from './profile-photo.vue'

/** The fields with plain text. The site sends even these as markup, with "&amp;" for "&". `company` is the "Profile Title". */
const plainFields = ['first_name', 'last_name', 'company']
const toFormEntry = ([name, text]: [string, unknown]) => [name, plainFields.includes(name) ? unescapeHTML(text) : text]

/** The form that edits the member's own profile. It sends back all fields from the site, even those that it doesn't show. */
export default formScreen(({ iUserId }) => ({
  title: 'Edit Profile',
  isEdit: true,
  backArrow: true,
  footer: GoalFooter,
  load: {
    api: 'user/detail',
    data: { iUserId, fields: 'profile,imgProfile,isProfileImg' },
    method: 'get',
    replyNeeds: 'profile',
    failText: 'Can not get data from server',
  },
  // `gender` is sent even if the profile has none.
  data: { id: iUserId, gender: '' },
  fill: ({ profile }) => Object.fromEntries(Object.entries(profile).map(toFormEntry)),
  fields: (profile, reply) => [
    {
      name: 'sImgSrc',
      label: 'Profile photo',
      kind: ProfilePhoto,
      inputProps: {
        id: iUserId,
        name: profile.first_name,
        current: isSet(reply.isProfileImg) ? reply.sProfilePhotoUrl : '',
      },
    },
    {
      name: 'first_name',
      label: 'First Name',
      kind: 'name',
      placeholder: 'ex. Mike',
      inputProps: { autocomplete: 'given-name' },
      validate: name => isEmpty(name) && 'First name can not be empty',
    },
    {
      name: 'last_name',
      label: 'Last Name',
      kind: 'name',
      placeholder: 'ex. Daniels',
      inputProps: { autocomplete: 'family-name' },
      validate: name => isEmpty(name) && 'Last name can not be empty',
    },
    { name: 'company', label: 'Profile Title', placeholder: 'ex. Student at USC, pro golfer, etc.' },
    {
      name: 'about_me',
      label: 'Personal Bio',
      kind: 'markup',
      placeholder: 'Tell us about yourself.',
      inputProps: { rows: 5 },
    },
  ],
  api: 'user/edit_info',
  file: 'sImgSrc',
  sendOptions: { failText: 'Can not process your request' },
  // `sImgSrc` is a path on the phone. The address of the new picture is in the reply.
  onSuccess: (reply, { sImgSrc, ...profile }) => $viewer.update({ profile, ...readProfilePicture(reply) }),
}))
