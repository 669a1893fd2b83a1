import { expect, it } from 'vitest'
import { goalsOf } from './content/goals.ts'
import { Site } from './site.ts'

const ask = (site: Site, token: string, api: string, data = {}) => site.handle({ api, method: 'POST', token, data })

async function signUp(site: Site) {
  const form = { sFirstName: 'Rui', sLastName: 'Costa', sEmail: 'rui@example.com', sPassword: 'secret' }
  const { token_id, iUserId } = (await ask(site, '', 'user/signup_account', form)) as Record<string, any>
  return { iUserId, send: (api: string, data?: object) => ask(site, token_id, api, data) as Promise<any> }
}

const personalLists = [
  ...['topGoalFetch', 'myGoalFetch', 'teamGoalFetch', 'forcusGoalFetch', 'myPartnerGoalFetch', 'habitFetch'],
  ...['journalFetch', 'boardFetch', 'getPersonalRoadmaps', 'getPersonalcheckpoints', 'insightFetch'],
  'discussionRecent',
]
  .map(name => `goal/${name}`)
  .concat(
    ['message/fetch', 'notification/fetch', 'friend/fetch', 'user/getFollowing'],
    ['user/getFollowers', 'setting/get_blocked_users', 'feed/get_unhide_from_list', 'blog/my', 'classified/my'],
    ['vtmusic/fetch_history', 'vtmusic/getplaylist', 'vtjobposting/fetch_my_companies', 'pressdeck/fetch_feed'],
  )

it('sends no content of other members to a new one', async () => {
  const site = new Site()
  const { send, iUserId } = await signUp(site)
  const data = { type: 'recent', sType: 'all', sOrder: 'creation_date', sOrderBy: 'most_recent' }
  for (const api of personalLists) {
    expect(await ask(site, 'sample-token', api, { ...data, iUserId: 1 }), api).toContainEqual(expect.anything())
    expect(await send(api, { ...data, iUserId }), api).toEqual([])
  }
})

it("knows each member's own likes, permissions and saved posts", async () => {
  const site = new Site()
  const { send, iUserId } = await signUp(site)
  await send('feed/post', { sContent: 'Hello' })
  const [own, other] = await send('feed/fetch')
  expect(own).toMatchObject({ user: { id: iUserId }, bCanDelete: true, iTotalLike: 0, iTotalComment: 0 })
  expect(other).toMatchObject({ bCanDelete: false, bIsLiked: false })

  const reference = { sItemType: 'activity_action', iItemId: other.iActionId }
  await send('like/like', reference)
  await send('comment/add', { ...reference, sText: 'Well done' })
  await send('feed/update_save_feed', other)
  expect(await send('feed/view', other)).toMatchObject({ bIsLiked: true, bIsSaved: true })
  const joanas = (await ask(site, 'sample-token', 'feed/view', other)) as any
  expect(joanas).toMatchObject({ bIsLiked: false, bIsSaved: false, iTotalLike: other.iTotalLike + 1 })
  expect(joanas.aComments.at(-1)).toMatchObject({ user: { id: iUserId }, bCanDelete: false })
})

it('removes nobody else from a goal if a member leaves it twice', async () => {
  const site = new Site()
  const goal = goalsOf(site).find(({ members }) => members.length > 2 && members.includes(1))!
  const others = goal.members.filter(id => id !== 1)
  for (let i = 0; i < 2; i++) await ask(site, 'sample-token', 'goal/memberLeave', { iGoalId: goal.id })
  expect(goal.members).toEqual(others)
})

it('keeps sample members signed in after a restart', async () => {
  const site = new Site()
  const [kept, ended] = [site.signIn(site.members[0]!), site.signIn(site.members[0]!)]
  const { token_id } = (await ask(site, '', 'user/signup_account', {})) as any
  await ask(site, ended, 'user/logout')
  expect(await ask(site, ended, 'user/userImportData')).toMatchObject({ error_code: 1 })

  const restarted = new Site()
  expect(await ask(restarted, kept, 'user/userImportData')).toMatchObject({ iUserId: 1 })
  expect(await ask(restarted, token_id, 'user/userImportData')).toMatchObject({ error_code: 1 })
})

it('connects a Facebook account with an existing one only after the member has agreed', async () => {
  const site = new Site()
  const signIn = (sAccessToken: string) => {
    const account = { sLoginBy: 'facebook', sLoginUID: 'f1', sEmail: 'joana@example.com', sAccessToken }
    return ask(site, '', 'user/login', account)
  }
  expect(await signIn('first try')).toMatchObject({ error_code: 11 })
  expect(await signIn('second try')).toMatchObject({ error_code: 11 })
  expect(await signIn('second try')).toMatchObject({ iUserId: 1 })
  expect(await signIn('later')).toMatchObject({ iUserId: 1 })
})
