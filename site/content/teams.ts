import { perSite } from './per-site.ts'

export interface SiteTeam {
  id: number
  /** HTML, like all titles. */
  title: string
  photo: string
  iCategory: number
  owner: number
  members: number[]
  /** The invited people. Those with `iAllowPermission` get more rights in the team than others. */
  invited: { iUserId: number; sEmail: string; iAllowPermission: 0 | 1 }[]
  /** The texts that the founder has entered for the team's road map, by its sections. */
  roadMap?: Record<string, { description: string }>
}

export const teamCategories = [
  { id: 1, title: 'Business' },
  { id: 2, title: 'Sports' },
]

export const makeTeam = (id: number, team: Partial<SiteTeam>): SiteTeam => ({
  id,
  title: '',
  photo: '',
  iCategory: 1,
  owner: 1,
  members: [team.owner ?? 1],
  invited: [],
  ...team,
})

/** The teams of a site. Their goals are in `goals.ts`, and refer to their team by `iTeamId`. */
export const teamsOf = perSite(() => [
  makeTeam(1, {
    title: 'School garden',
    photo: '/picture/team-1.svg',
    members: [1, 2, 3, 5, 8, 11],
    invited: [
      { iUserId: 6, sEmail: 'ingrid@example.com', iAllowPermission: 0 },
      { iUserId: 7, sEmail: 'kofi@example.com', iAllowPermission: 1 },
      { iUserId: 12, sEmail: 'noor.haddad.of.the.northern.valleys@post.example.com', iAllowPermission: 0 },
      { iUserId: 13, sEmail: 'pablo@example.com', iAllowPermission: 0 },
    ],
  }),
  makeTeam(2, { title: 'Early birds &amp; night owls', iCategory: 2, owner: 2, members: [2, 1, 4] }),
])
