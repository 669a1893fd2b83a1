import { BaseController } from '@/global/base/base-controller'
import { facebook, type FacebookProfile } from '@/global/device/facebook'
import { $http2, type HttpSettings } from '@/global/request/http2'
import { ifRefused, type Reply } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { type English, t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { goToPage } from '@/global/navigation/navigation'
import { startSession } from '@/global/session/session'
import { signupSuccess } from './finish-signup'
import { userSignupData } from './signup-data'

const PERMISSIONS = ['email', 'user_friends', 'user_birthday']
const FIELDS = [
  'id',
  'email',
  'birthday',
  'first_name',
  'last_name',
  'timezone',
  'languages',
  'name',
  'gender',
  'picture.width(1000)',
]

/** The site's error code if another account has the same e-mail address. */
const EMAIL_TAKEN = '11'

/** Signs in with a Facebook account, or signs up if the site has no account for it yet. */
export class FacebookConnect extends BaseController {
  /** The site uses Facebook's token to check who this is. */
  private token?: string

  /** Signs the person in or up. Does nothing while an earlier call is still running. */
  async login(): Promise<void> {
    if (this.isProcessing) return
    this.isProcessing = true
    await this.connect().finally(() => (this.isProcessing = false))
  }

  /** Asks Facebook who this is, then signs them in or up. Shows an alert if that fails. */
  private async connect(): Promise<void> {
    try {
      this.token = await facebook.login(PERMISSIONS)
      const wasCancelled = !this.token
      if (wasCancelled) return
      const profile = await facebook.getProfile(FIELDS)
      if (!this.closed) await this.processLogin(profile)
    } catch (error) {
      if (!this.closed) $modal.alert((error as Error).message)
    }
  }

  /** Signs in or up. If another account has the same e-mail address, asks the member first whether to connect it. */
  private async processLogin(profile: FacebookProfile): Promise<void> {
    // The kind `load` has a shorter timeout. That's safe here, because signing in twice does no harm.
    const settings = { kind: 'load', replyNeeds: 'any field' } as const
    const failText = 'Can not process login by Facebook'
    const reply = await this.post('user/login', this.getLoginFields(profile), failText, settings)
    if (!reply || this.closed) return
    if (reply.token) {
      startSession(reply)
      return goToPage('#/app/user/landing')
    }
    const { error_step, error_code, error_message } = reply
    const isNewMember = error_step === 'signup'
    if (isNewMember) return this.signup(profile)
    const isEmailTaken = error_step === 'login' && String(error_code) === EMAIL_TAKEN
    if (isEmailTaken) return this.askAboutTakenEmail(profile)
    $modal.alert(error_message || t(failText))
  }

  /** Asks whether to connect the account that has this e-mail address, or to create another one. "Cancel" does nothing. */
  private async askAboutTakenEmail(profile: FacebookProfile): Promise<void> {
    const question = 'Email %s already exists. Do you want to connect 2 accounts or create a separate account?'
    const labels: English[] = ['Connect', 'New Account', 'Cancel']
    const button = await $modal.confirm(t(question, profile.email ?? ''), 'Facebook', labels)
    if (this.closed) return
    // The site connects the accounts when it gets the same request again.
    if (button === 1) await this.processLogin(profile)
    // Without the e-mail address, which belongs to the other account.
    if (button === 2) await this.signup({ ...profile, email: '' })
  }

  private async signup(profile: FacebookProfile): Promise<void> {
    // The codes of an invitation, if its link has opened the sign-up.
    const { sHashTrack, sCodeInvitePartner } = userSignupData.data
    const record = { ...this.getLoginFields(profile), ...toSignupFields(profile), sHashTrack, sCodeInvitePartner }
    const reply = await this.post('user/signup_account', record, 'Cannot connect to server')
    if (!reply) return
    // Goes on even if the person has left the screen, because their account exists by now.
    if (reply.token_id) signupSuccess(reply, record)
    else $modal.toast(reply.error_message || t('Can not get data from server'))
  }

  private getLoginFields(profile: FacebookProfile) {
    return {
      sLoginBy: 'facebook',
      sEmail: profile.email,
      sLoginUID: profile.id,
      sAccessToken: this.token,
      connectAccount: true,
    }
  }

  /** Returns a refusal like any other reply, because its error code decides about the next step. */
  private async post(
    api: string,
    data: object,
    failText: English,
    settings?: HttpSettings,
  ): Promise<Reply | undefined> {
    return $http2
      .post<Reply>(api, data, settings)
      .catch(ifRefused(({ reply }) => reply))
      .catch(error => {
        if (!this.closed) $modal.alert(getErrorMessage(error, failText))
        return undefined
      })
  }
}

/** Returns the number that a sign-up has for a gender. Profiles have other numbers. */
function toGenderNumber(gender?: string): number {
  if (gender === 'female') return 0
  return gender === 'male' ? 1 : 2
}

function toSignupFields(profile: FacebookProfile) {
  // Facebook may send only a part of the birthday. It's left out if the year is missing.
  const [month, day, year] = profile.birthday?.split('/') ?? []
  return {
    sFirstName: profile.first_name,
    sLastName: profile.last_name,
    sFullName: profile.name,
    sBirthday: year && `${year}-${month}-${day}`,
    iGender: toGenderNumber(profile.gender),
    // The site has these two fields as well, but Facebook gives the app no value for them.
    sSecretToken: '',
    sFacebook: '',
    sUserImageUrl: profile.picture?.data?.url,
  }
}
