import { refuse, type SitePart } from '../../site.ts'

const createPolicyMarkup = (title: string) => `<h2>${title}</h2>
<p>We keep what you write so that you and the people you choose can read it, and nothing beyond that.</p>
<ul><li>Your goals are yours: you decide who sees them.</li><li>We never sell what we know of you.</li></ul>
<p>The whole text stands on <a href="https://example.com/policy">our site</a>. Ask us anything at
<a href="mailto:help@example.com">help@example.com</a>.</p>`

/** Handles invitations and feedback, and returns the site's legal texts. */
const info: SitePart = () => ({
  open: {
    'goal/privacyPolicy': () => createPolicyMarkup('Privacy policy'),
    'goal/termOfService': () => createPolicyMarkup('Terms of service'),
  },
  requests: {
    'user/getSettingInvite': () => 'Come and reach your goals with me!',
    'user/inviteEmail': ({ data }) => (data.sRecipients ? {} : refuse('Whom do you want to invite?')),
    'user/sendFeedback': () => ({}),
  },
})

export default info
