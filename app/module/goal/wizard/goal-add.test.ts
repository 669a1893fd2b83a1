import { nextTick } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { confirmDiscard } from '@/global/visit/entered'
import { visits } from '@/global/visit/while-open'
import { trackPickedPhoto } from '@/global/visit/picks'
import { startSession } from '@/global/session/session'
import { User } from '@/module/user/user'
import { mockDialogs, mockSite, restart } from '../../../../site/testing.ts'
import { GoalAdd } from './goal-add'
import type { GoalDraft } from './goal-draft'
import { GoalFields } from './field/goal-fields'
import { makeEntry } from './road-map-lists'
import { Series } from './field/series'

beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue())
afterEach(() => void vi.restoreAllMocks())

/** Writes the next task of a goal the way a member does. */
function addTask(form: GoalFields, goal: GoalDraft, text: string, deadline: string) {
  const task = goal.tasks.at(-1)!
  form.editMilestone(task)
  task.text = text
  form.saveMilestone(task)
  const [month = '', day = '', year = ''] = deadline.split('/')
  task.parts = { month, day, year }
  form.saveDeadline(task)
  return task
}

it.each([
  ['own', '3/5/2024', '3/5/2024'],
  ['own', '02/29/2024', '02/29/2024'],
  ['own', '2/29/2023', undefined],
  ['own', 'a plan', 'Mar 5'],
  ['team', '3/5/2024', '2024-3-5'],
  ['team', '03/05/2024', '2024-03-05'],
  ['team', '13/5/2024', undefined],
  ['team', 'a plan', '2024-3-5'],
] as const)('the deadline of %s task, %s, is sent as %s', async (kind, typed, sDeadline) => {
  const site = mockSite()
  mockDialogs()
  const vm = new GoalAdd()
  const form = vm[kind]
  if (typed === 'a plan') {
    const milestones = [{ title: 'Buy shoes', month: 3, day: 5, year: 2024, deadlinee: 'Mar 5' }]
    form.adoptPlan({ milestones })
  } else addTask(form, form.goals[0]!, 'Buy shoes', typed)
  const [goal] = form.goals
  goal!.title = 'Run'
  goal!.tasks[0]!.text = 'Not saved'

  vm.invitation.chooseMember(User.from({ iUserId: 2 }))
  await (kind === 'own' ? vm.savePersonalGoal() : vm.sendInvite())
  const [body] = site.asked(kind === 'own' ? 'goal/goalPersonalCreate' : 'goal/goalNewTeamCreate')
  const sTitle = kind === 'own' ? 'Buy shoes' : 'Not saved'
  expect(Object.values(body?.aMilestones ?? {})).toEqual(sDeadline ? [{ sTitle, sDeadline }] : [])
})

it('replaces the first goal with a plan if it is empty, or else adds the plan below the other goals', () => {
  const team = new GoalFields(true)
  team.addGoal()
  team.goals[0]!.iPrivacy = 0
  team.goals[1]!.title = 'Second'
  for (const title of ['Win the league', 'Just begin']) team.adoptPlan({ title })
  expect(team.goals.map(({ title }) => title)).toEqual(['Win the league', 'Second', 'Just begin'])
  expect(team.goals.map(({ iPrivacy }) => iPrivacy)).toEqual([0, 1, 1])
  expect(team.goals[2]!.tasks).toHaveLength(1)
})

it.each([
  [undefined, false],
  [{ url: '/plan.jpg', id: 5 }, false],
  [{ url: 'blob:1#/1.jpg' }, true],
])('asks before a plan replaces the photo %o, and keeps it if the plan has none: %s', (photo, isPicked) => {
  const own = new GoalFields(false)
  own.goals[0]!.photo = photo
  expect(!!own.getReplaceQuestion()).toBe(isPicked)
  own.adoptPlan({ title: 'Just begin' })
  expect(own.goals[0]!.photo).toEqual(isPicked ? photo : undefined)
})

function fillTeam(vm: GoalAdd) {
  const { team, entries, series } = vm
  vm.chooseCategory('teamName', '2')
  vm.createData.sTeamName = ' Harriers '
  vm.saveTeamName()

  const [first] = team.goals
  Object.assign(first!, { title: 'Win <the> cup', photo: { url: 'blob:1#/1.jpg' } })
  addTask(team, first!, 'Train', '3/5/2027').text = 'Train harder'
  addTask(team, first!, 'Emptied', '4/5/2027').text = ' '
  team.addGoal()
  team.goals[1]!.title = 'Half done'
  team.addGoal()
  Object.assign(team.goals[2]!, { title: 'Travel', iPrivacy: 0, photo: { url: 'blob:2#/2.jpg' } })
  addTask(team, team.goals[2]!, 'Hire a bus', '5/6/2027')

  entries.aCores = [makeEntry(' Courage'), makeEntry('Joy')]
  entries.aWeaknesses = [makeEntry('Hills')]
  const [questions, , , annual] = series[0]!.rhythms
  questions!.list = [
    { text: 'How are we?', isChosen: true },
    { text: 'Not this', isChosen: false },
  ]
  Object.assign(questions!.schedule, { weekday: 'Monday', hour: '9' })
  Object.assign(annual!.schedule, { day: '31', month: 'February', hour: '12', half: 'PM' })
  series[0]!.goals = [2]
  series.push(Object.assign(new Series(), { isForTeam: true }))
}

const silent = {
  ...{ aWeekly: [], tWeekly: '', aMonthly: [], tMonthly: '' },
  ...{ aQuarterly: [], tQuarterly: '', aAnnually: [], tAnnually: '' },
}

it('creates a team with one request, then uploads its photos, and after a failure only the remaining ones', async () => {
  const site = mockSite()
  const { ask, alert } = mockDialogs()
  const vm = new GoalAdd()
  fillTeam(vm)

  ask.mockResolvedValueOnce(false)
  await vm.saveTeamGoal()
  expect(ask).toHaveBeenLastCalledWith(['Go on without what is not complete yet?\n%s', 'Emptied\nHalf done'])
  expect(vm.step).toBe('teamGoals')
  await vm.saveTeamGoal()
  vm.boxes.aMeasures = 'Ten wins'
  vm.entries.aCores[1]!.edited = 'Joy & peace'
  vm.series[0]!.rhythms[1]!.text = 'Why?'
  vm.goInvite()

  const { invitation } = vm
  for (const iUserId of [12, 5, 2]) invitation.chooseMember(User.from({ iUserId, sTitle: 'Ana' }))
  invitation.removeMember(invitation.chosen[2]!)
  for (const address of ['new@example.com', 'ew@example.com ', 'new@example.com']) {
    invitation.searchData.sSearch = address
    await invitation.searchMember()
  }

  site.next('goal/goalNewTeamCreate', 'refuse')
  await vm.sendInvite()
  expect(alert).toHaveBeenLastCalledWith('The site refused this.')
  site.next('goal/goalNewTeamUpload', { reply: { is_upload: 1, imgs: [{ id: 8, url: 'blob:2#/2.jpg' }] } })
  site.next('goal/goalNewTeamUpload', 'lose')
  await vm.sendInvite()
  expect(vm.teamMaker.failedPhotosText).toContain('Your team has been created.')
  await vm.sendInvite()
  expect(vm.teamMaker.failedPhotosText).toBe('')

  const bodies = site.asked('goal/goalNewTeamCreate')
  expect(bodies).toHaveLength(2)
  expect(bodies[1]).toEqual({
    sTeamName: ' Harriers ',
    iCategoryId: '2',
    aGoals: {
      goal_1: { sTitle: 'Win <the> cup', sImg: 'blob:1#/1.jpg', iPhotoId: '0', iPrivacy: '1' },
      goal_3: { sTitle: 'Travel', sImg: 'blob:2#/2.jpg', iPhotoId: '0', iPrivacy: '0' },
    },
    aMilestones: {
      goal_1_1: { sTitle: 'Train harder', sDeadline: '2027-3-5' },
      goal_3_1: { sTitle: 'Hire a bus', sDeadline: '2027-5-6' },
    },
    aCores: { core_1: { sTitle: ' Courage', iOrder: 1 }, core_2: { sTitle: 'Joy & peace', iOrder: 2 } },
    aStrengths: {},
    aWeaknesses: { weakness_1: { sTitle: 'Hills', iOrder: 1 } },
    aMeasures: { measure_1: { sTitle: 'Ten wins', iOrder: 1 } },
    aPathlyn: {
      pathlyn_1: {
        ...silent,
        iForTeam: 0,
        aForGoal: ['0_N', '1_Y'],
        aWeekly: ['How are we?'],
        tWeekly: 'Monday_9_AM',
        aMonthly: ['Why?'],
        tAnnually: '31_February_12_PM',
      },
      pathlyn_2: { ...silent, iForTeam: 1, aForGoal: [] },
    },
    sIds: '12,5,',
    sEmail: 'new@example.com,ew@example.com,',
    iMethod: 1,
  })
  const files = site.calls.filter(({ api }) => api === 'goal/goalNewTeamUpload').map(({ files }) => files[0]!.name)
  expect(files).toEqual(['1.jpg', '2.jpg', '2.jpg'])
})

it('sends the questions to the selected goal, even if a goal before it is completed afterwards', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new GoalAdd()
  fillTeam(vm)
  addTask(vm.team, vm.team.goals[1]!, 'The other half', '5/6/2027')
  vm.invitation.chooseMember(User.from({ iUserId: 2 }))
  await vm.sendInvite()
  const [{ aPathlyn }] = site.asked('goal/goalNewTeamCreate') as any
  expect(aPathlyn.pathlyn_1.aForGoal).toEqual(['0_N', '1_N', '2_Y'])
})

it.each<[what: string, typed: Partial<Record<'text' | 'month', string>>, part?: string, error?: string]>([
  ['saves a complete task', { text: 'Buy shoes', month: '3' }],
  ['asks for a missing deadline', { text: 'Buy shoes' }, 'deadline', 'Please enter valid task deadline'],
  ['ignores an empty task', {}, 'title'],
])('%s when the goal is saved', async (_what, { text = '', month = '' }, part, error = '') => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const vm = new GoalAdd()
  vm.goToPage = () => {}
  const { own } = vm
  const [goal] = own.goals
  goal!.title = 'Run'
  const task = goal!.tasks[0]!
  own.editMilestone(task)
  task.text = text
  if (month) task.parts = { month, day: '5', year: '2027' }
  await vm.savePersonalGoal()
  expect([own.opened?.part, own.error]).toEqual([part, error])
  expect(site.asked('goal/goalPersonalCreate')).toHaveLength(part ? 0 : 1)
  expect(alert).toHaveBeenCalledTimes(part === 'title' ? 1 : 0)
})

it('saves the new title of a task when the member goes on to another one', () => {
  const own = new GoalFields(false)
  const task = addTask(own, own.goals[0]!, 'Buy shoes', '3/5/2027')
  own.editMilestone(task)
  task.text = 'Buy red shoes'
  own.editMilestone(own.goals[0]!.tasks[1]!)
  expect(own.getTitle(task)).toBe('Buy red shoes')
})

it('goes on without a task of a plan if the member has emptied its title', async () => {
  const site = mockSite()
  const { ask } = mockDialogs()
  const vm = new GoalAdd()
  const date = { month: 3, day: 5, year: 2027 }
  vm.own.adoptPlan({ title: 'Run', milestones: ['Buy shoes', 'Train'].map(title => ({ title, ...date })) })
  const [task] = vm.own.goals[0]!.tasks
  vm.own.editMilestone(task!)
  task!.text = ''
  await vm.savePersonalGoal()
  expect(vm.own.error).toBe('Please enter task title')
  await vm.savePersonalGoal()
  expect(ask).toHaveBeenCalledWith(['Go on without what is not complete yet?\n%s', 'Buy shoes'])
  expect(Object.keys(site.asked('goal/goalPersonalCreate')[0]!.aMilestones)).toEqual(['mile_2'])
})

it('says what a goal of the team lacks, and then goes on without it if another goal is complete', async () => {
  const { ask } = mockDialogs()
  const vm = new GoalAdd()
  const { team } = vm
  team.addGoal()
  const [first, second] = team.goals
  first!.title = 'Run'
  await vm.saveTeamGoal()
  expect(team.error).toBe('Please enter task title')
  addTask(team, first!, 'Buy shoes', '3/5/2027')
  team.editMilestone(second!.tasks[0]!)
  second!.tasks[0]!.text = 'Find a pool'
  await vm.saveTeamGoal()
  expect([team.error, ask.mock.calls.length]).toEqual(['Please enter valid task deadline', 0])
  await vm.saveTeamGoal()
  expect([vm.step, ask.mock.calls.length]).toEqual(['roadMap', 1])
})

it('waits until photos that were just picked are ready', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new GoalAdd()
  vm.invitation.chooseMember(User.from({ iUserId: 2 }))
  for (const form of [vm.own, vm.team]) {
    const [goal] = form.goals
    goal!.title = 'Run'
    addTask(form, goal!, 'Buy shoes', '3/5/2027')
    trackPickedPhoto(new Promise(done => setTimeout(done)).then(() => (goal!.photo = { url: 'blob:1#/1.jpg' })))
    await (form.isTeam ? vm.sendInvite() : vm.savePersonalGoal())
  }
  for (const api of ['goal/goalPersonalUpload', 'goal/goalNewTeamUpload']) expect(site.asked(api)).toHaveLength(1)
})

it('says that the photo is missing if the phone no longer has it', async () => {
  mockSite()
  const { toast } = mockDialogs()
  const vm = new GoalAdd()
  vm.ownMaker.restoreProgress({ made: { goal_id: 7 }, photos: [null] })
  await vm.savePersonalGoal()
  expect(toast).toHaveBeenCalledWith('Your goal has been created. Only its photo is missing.')
})

it('says that the goal was created if its photo is refused after the member has left', async () => {
  const site = mockSite()
  const { alert } = mockDialogs()
  const vm = new GoalAdd()
  const [goal] = vm.own.goals
  Object.assign(goal!, { title: 'Run', photo: { url: 'blob:1#/1.jpg' } })
  addTask(vm.own, goal!, 'Buy shoes', '3/5/2027')
  site.next('goal/goalPersonalUpload', 'refuse')
  const saving = vm.savePersonalGoal()
  visits.value = [visits.value[0]! + 1]
  await saving
  const text = 'Not done: The site refused this.\nYour goal has been created. Only its photo is missing.'
  expect(alert.mock.calls).toEqual([[text]])
})

it('sends no file that the member has not picked', async () => {
  const site = mockSite()
  mockDialogs()
  const vm = new GoalAdd()
  fillTeam(vm)
  vm.invitation.chooseMember(User.from({ iUserId: 2 }))
  site.next('goal/goalNewTeamCreate', { reply: { is_upload: 1, imgs: [{ id: 8, url: 'file:///private.jpg' }] } })
  await vm.sendInvite()
  expect(site.asked('goal/goalNewTeamUpload')).toEqual([])
})

it('reopens the task that the member was editing when they left', () => {
  const own = new GoalFields(false)
  const task = addTask(own, own.goals[0]!, 'Buy shoes', '3/5/2027')
  own.openUnsavedTask()
  expect(own.opened).toBeUndefined()
  task.text = 'Buy red shoes'
  own.openUnsavedTask()
  expect(own.opened).toMatchObject({ part: 'title', task: { text: 'Buy red shoes' } })
})

it('asks before the member leaves an unfinished goal, unless it is being sent', async () => {
  mockSite()
  const { ask } = mockDialogs()
  visits.value = [visits.value[0]! + 1]
  const vm = new GoalAdd()
  await confirmDiscard()
  vm.own.goals[0]!.title = 'Run'
  vm.ownMaker.isProcessing = true
  await confirmDiscard()
  expect(ask).not.toHaveBeenCalled()
  vm.ownMaker.isProcessing = false
  await confirmDiscard()
  expect(ask).toHaveBeenCalledOnce()
})

it('opens an unfinished team after a personal goal was created, and the other way round', async () => {
  mockSite()
  mockDialogs()
  startSession({ token: 'sample-token', iUserId: 1 })
  const reopen = async () => {
    visits.value = [visits.value[0]! + 1]
    const vm = new GoalAdd()
    await nextTick()
    return vm
  }
  const first = await reopen()
  first.chooseCategory('teamName', 2)
  first.createData.sTeamName = 'Runners'
  first.chooseCategory('ownGoal', 12)
  const [goal] = first.own.goals
  goal!.title = 'Run'
  addTask(first.own, goal!, 'Buy shoes', '3/5/2027')
  await first.savePersonalGoal()
  const second = await reopen()
  const createData = { sTeamName: 'Runners', iCategoryId: 2 }
  expect(second).toMatchObject({ step: 'teamName', createData, own: { goals: [{ title: '' }] } })

  second.own.goals[0]!.title = 'Swim'
  second.invitation.chooseMember(User.from({ iUserId: 2 }))
  await second.sendInvite()
  const third = await reopen()
  expect(third).toMatchObject({ step: 'ownGoal', createData: { sTeamName: '' }, own: { goals: [{ title: 'Swim' }] } })
  third.stepBack()
  expect(await reopen()).toMatchObject({ step: 'ownGoal' })
  await confirmDiscard()
})

it('restores the task and the address that were being typed when the session ended', async () => {
  mockSite()
  const loadApp = () =>
    restart(async () => ({ ...(await import('@/global/visit/end-session')), ...(await import('./goal-add')) }))
  localStorage.clear()
  const app = await loadApp()
  const { own, invitation } = new app.GoalAdd()
  const [goal] = own.goals
  await nextTick()
  Object.assign(goal!, { title: 'Teach' })
  invitation.searchData.sSearch = 'new@example.com'
  goal!.tasks[0]!.text = 'Find a room'
  app.endSession('')
  const { GoalAdd } = await loadApp()
  const next = new GoalAdd()
  await expect.poll(() => next.own.opened).toMatchObject({ part: 'title', task: { text: 'Find a room' } })
  expect(next.invitation.searchData.sSearch).toBe('new@example.com')
})
