import { chatsOf } from '../../content/chats.ts'
import { createDefaultSettings, type SiteMember } from '../../content/members.ts'
import { perSite } from '../../content/per-site.ts'
import { teamsOf } from '../../content/teams.ts'
import { refuse, type Site, type SitePart } from '../../site.ts'

const user: SitePart = site => ({
  open: {
    'user/login': ({ data }) => {
      if (data.sLoginBy === 'facebook') return signInWithFacebook(site, data)
      const member = site.members.find(row => row.sEmail === data.sEmail && row.sPassword === data.sPassword)
      return member ? startSession(site, member) : refuse('Invalid e-mail or password.')
    },
    'user/logout': ({ token }) => void site.sessions.set(token, undefined),
    'user/forgot': ({ data }) =>
      site.members.some(row => row.sEmail === data.sEmail) ? {} : refuse('There is no account with this e-mail.'),
    'user/signup_check_email': ({ data }) =>
      site.members.some(row => row.sEmail === data.sEmail) ? refuse('This e-mail has an account already.') : {},
    'user/signup_account': ({ data }) => {
      const name = `${data.sFirstName ?? ''} ${data.sLastName ?? ''}`.trim()
      const picture = data.sUserImageUrl ?? ''
      const member: SiteMember = {
        iUserId: site.newId(),
        sEmail: data.sEmail,
        sPassword: data.sPassword,
        sFullName: name,
        sTitle: name,
        profile: { first_name: data.sFirstName, last_name: data.sLastName },
        setting: createDefaultSettings(data.sEmail),
        imgIcon: picture,
        sProfilePhotoUrl: picture,
        sLoginUID: data.sLoginUID,
      }
      site.members.push(member)
      chatsOf(site).statuses.set(member.iUserId, 'available')
      return { token_id: site.signIn(member), iUserId: member.iUserId }
    },
  },
  requests: {
    'user/userImportData': ({ me }) => startSession(site, me),
  },
})

/** Signs a member in, and returns their record with the token of the new session. */
function startSession(site: Site, member: SiteMember) {
  const { sPassword, ...record } = member
  const bTeamGoal = teamsOf(site).some(({ members }) => members.includes(member.iUserId))
  return { ...record, bTeamGoal, token: site.signIn(member) }
}

/**
 * The access tokens of Facebook sign-ins that were refused once, because the member's account isn't connected to Facebook yet.
 * A second request with the same token connects it.
 */
const refusedTokens = perSite(() => new Set<string>())

/**
 * Signs in with a Facebook account. If the site only knows its e-mail address, it refuses the first request. The app then
 * asks the member whether to connect the two accounts. If they agree, it sends the same request again, which connects them.
 */
function signInWithFacebook(site: Site, { sEmail, sLoginUID, sAccessToken }: Record<string, any>) {
  const connected = site.members.find(member => member.sLoginUID === sLoginUID)
  if (connected) return startSession(site, connected)
  const member = sEmail && site.members.find(row => row.sEmail === sEmail)
  if (!member) return { ...refuse('There is no account.'), error_step: 'signup' }
  if (!refusedTokens(site).has(sAccessToken)) {
    refusedTokens(site).add(sAccessToken)
    return { ...refuse('The e-mail has an account.', 11), error_step: 'login' }
  }
  member.sLoginUID = sLoginUID
  return startSession(site, member)
}

export default user
