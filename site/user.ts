import { refuse, type SitePart } from './site.ts'

const user: SitePart = site => ({
  open: {
    'user/login': ({ data }) => {
      const member = site.members.find(row => row.sEmail === data.sEmail && row.sPassword === data.sPassword)
      if (!member) return refuse('Invalid e-mail or password.')
      const { sPassword, ...record } = member
      return { ...record, token: site.signIn(member) }
    },
    'user/logout': ({ token }) => {
      site.sessions.delete(token)
      return {}
    },
  },
  requests: {},
})

export default user
