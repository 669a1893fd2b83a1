import dayjs from 'dayjs'
import { effectScope, nextTick } from 'vue'
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import type { Fault } from '../../../../site/site'
import { mockDialogs, mockSite } from '../../../../site/testing'
import { device } from '@/global/device/state'
import { $history } from '@/global/navigation/router'
import { getDataVersion, markAllOutdated } from '@/global/request/changes'
import { trackPickedPhoto } from '@/global/visit/picks'
import { Form } from './form'
import { restoreKeptForm } from './kept-form'
import { ListController } from '../list/list-controller'
import { Model } from '../item/model'
import { visits } from '@/global/visit/while-open'

// Unsaved values are restored at the same address, so each test gets its own one.
beforeEach(({ task }) => void (location.hash = `#/${task.id}`))

const item = { sTitle: 'Run', iLevel: 2, sSalary: 900, sUnknown: 'kept' }
const levels = [
  { id: 1, title: 'Junior' },
  { id: 2, title: 'Senior &amp; lead' },
]

/** A form that adds or edits a job. The server has other names, one field hides another, and one has no options. */
const makeJob = (iJobId?: string) =>
  new Form({
    load: { api: iJobId ? 'job/form_edit' : 'job/form_add' },
    data: { iJobId },
    fill: ({ aItem }) => aItem && { ...aItem, sLevelId: aItem.iLevel },
    fields: ({ bNegotiable }, { levels, currencies }) => [
      {
        name: 'sTitle',
        label: 'Title',
        required: 'Title is required',
        validate: title => title.length > 5 && 'Too long',
      },
      { name: 'sLevelId', label: 'Level', options: levels },
      { name: 'sCurrency', label: 'Currency', options: currencies },
      { name: 'sSalary', label: 'Salary', show: !bNegotiable },
      { name: 'bNegotiable', label: 'Negotiable', kind: 'tick' },
    ],
    api: iJobId ? 'job/edit' : 'job/add',
    body: ({ sSalary, ...job }) => ({ ...job, ...(!job.bNegotiable && { sSalary }) }),
  })

async function open(iJobId?: string, aItem = item) {
  const site = mockSite()
  const { alert } = mockDialogs()
  const back = vi.spyOn($history, 'back').mockReturnValue()
  site.next(iJobId ? 'job/form_edit' : 'job/form_add', { reply: { levels, aItem: iJobId && aItem } })
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  const form = scope.run(() => makeJob(iJobId))!
  await form.save()
  expect(form.isReady).toBe(false)
  await expect.poll(() => form.isReady).toBe(true)
  const answer = (reply: object) => site.next(iJobId ? 'job/edit' : 'job/add', { reply })
  /** The response to the next reload. A form that edits something also reloads when it's saved. */
  const answerReload = (fields: object = {}) =>
    site.next('job/form_edit', { reply: { levels, aItem: { ...aItem, ...fields } } })
  return { site, alert, back, form, answer, answerReload, close: () => scope.stop() }
}

it('validates its fields in order, is sent once, and leads to the previous screen', async () => {
  const { site, alert, back, form, answer } = await open()
  expect(form.shownFields.map(field => field.name)).not.toContain('sCurrency')
  await form.save()
  form.data.sTitle = 'Nurses'
  await form.save()
  expect(alert.mock.calls).toEqual([['Title is required'], ['Too long']])
  expect(form.getShownError(form.shownFields[0]!)).toBe('Too long')

  form.data.sTitle = 'Nurse'
  expect(form.getShownError(form.shownFields[0]!)).toBe('')
  form.data.sSalary = '800'
  answer({ error_code: 1, error_message: 'No' })
  await form.save()
  expect(back).not.toHaveBeenCalled()
  answer({})
  await Promise.all([form.save(), form.save()])
  await form.save()
  const job = { sTitle: 'Nurse', sLevelId: 1, sCurrency: '', sSalary: '800' }
  expect(site.asked('job/add')).toEqual([job, job])
  // Nobody else can have changed a new item, so saving doesn't wait for a reload.
  expect(site.asked('job/form_add')).toHaveLength(1)
  expect(back).toHaveBeenCalledTimes(1)
})

it('sends back all values that it has loaded, also those without a field', async () => {
  const { site, form, answer, answerReload } = await open('7')
  form.data.bNegotiable = 1
  expect(form.shownFields.map(field => field.name)).not.toContain('sSalary')
  answerReload()
  answer({})
  await form.save()
  const { sSalary, ...rest } = item
  expect(site.asked('job/edit')).toEqual([{ ...rest, iJobId: '7', sLevelId: 2, bNegotiable: 1 }])
})

it.each([
  ['nothing was changed', false, () => {}],
  ['an option was changed', true, form => (form.data.sLevelId = 1)],
  ['the server has refused it', true, form => ((form.data.sTitle = 'Nurse'), form.save()), 'refuse'],
  ['the server has saved it', false, form => ((form.data.sTitle = 'Nurse'), form.save())],
] as [string, boolean, (form: ReturnType<typeof makeJob>) => unknown, Fault?][])(
  'knows whether it holds something unsaved when %s',
  async (_what, isUnsaved, change, fault) => {
    const { site, form, answerReload } = await open('7')
    answerReload()
    site.next('job/edit', fault ?? { reply: {} })
    await change(form)
    expect(form.isUnsaved).toBe(isUnsaved)
  },
)

it('keeps an option that was changed back after saving the other one got no response', async () => {
  const { site, form, answerReload } = await open('7')
  form.data.sLevelId = 1
  answerReload()
  site.next('job/edit', 'lose')
  answerReload({ iLevel: 1, sTitle: 'Walk' })
  await form.save()
  form.data.sLevelId = 2
  await expect.poll(() => form.data.sTitle).toBe('Walk')
  expect(form.data.sLevelId).toBe(2)
  expect(form.isUnsaved).toBe(true)
})

it('also keeps it if the form was closed and opened again in between', async () => {
  const { site, form, answerReload, close } = await open('7')
  Object.assign(form.data, { sLevelId: 1, sSalary: 800 })
  answerReload()
  site.next('job/edit', 'lose')
  site.next('job/form_edit', 'lose')
  await form.save()
  await expect.poll(() => site.asked('job/form_edit')).toHaveLength(3)
  close()
  const { alert, form: again, answerReload: answerNext } = await open('7')
  await expect.poll(() => again.data.sLevelId).toBe(1)
  Object.assign(again.data, { sLevelId: 2, sSalary: 850 })
  answerNext({ iLevel: 1, sSalary: 800 })
  await again.load()
  expect(again.data.sLevelId).toBe(2)
  expect(alert).not.toHaveBeenCalledWith(expect.stringContaining('changed elsewhere'))
})

it('shows what was changed elsewhere when the member comes back, but keeps what they have entered', async () => {
  const site = mockSite()
  visits.value = [1]
  const read = (sTitle: string) => site.next('job/form_edit', { reply: { levels, aItem: { ...item, sTitle } } })
  read('Run')
  const form = makeJob('7')
  await expect.poll(() => form.isReady).toBe(true)
  const comeBack = (sTitle: string) => {
    visits.value = [2, 1]
    markAllOutdated()
    read(sTitle)
    visits.value = [1]
  }
  comeBack('Walk')
  await expect.poll(() => form.data.sTitle).toBe('Walk')
  form.data.sLevelId = 1
  comeBack('Swim')
  await expect.poll(() => form.data.sTitle).toBe('Swim')
  expect(form.data.sLevelId).toBe(1)
})

it('warns once that a restored text was changed elsewhere, and not again at the next visit', async () => {
  const { form, close } = await open('7')
  // The server has no value for `bNegotiable`.
  Object.assign(form.data, { sTitle: 'Jog', bNegotiable: 1 })
  close()
  const aItem = { ...item, sTitle: 'Walk' }
  for (let visit = 1; visit <= 2; visit++) {
    const { form, alert, answerReload, close } = await open('7', aItem)
    await expect.poll(() => form.data.sTitle).toBe('Jog')
    answerReload()
    await form.load()
    expect(alert).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('changed elsewhere'))
    close()
  }
})

it('shows this warning only on the screen of the form', async () => {
  const { form, alert, answerReload, close } = await open('7')
  form.data.sSalary = 950
  answerReload({ sSalary: 1000 })
  const loading = form.load()
  close()
  await loading
  expect(alert).not.toHaveBeenCalled()
  await open('7', { ...item, sSalary: 1000 })
  await expect.poll(() => alert.mock.calls).toEqual([[expect.stringContaining('changed elsewhere')]])
})

it('keeps what others have changed while the member was writing, also if they leave before it is sent', async () => {
  const { site, form, answer, answerReload } = await open('7')
  form.data.sSalary = 950
  answerReload({ sTitle: 'Walk' })
  answer({})
  const saves = [form.save(), form.save()]
  form.closed = true
  await Promise.all(saves)
  expect(site.asked('job/edit')).toMatchObject([{ sTitle: 'Walk', sSalary: 950 }])
})

it('asks the member before it replaces a value that was changed elsewhere, too, and keeps what they have entered', async () => {
  const { site, form, alert, answer, answerReload } = await open('7')
  // Until the title is valid, nothing was sent, so this must not hide the conflict.
  form.data.sTitle = 'Too long'
  await form.save()
  form.data.sTitle = 'Jog'
  // The second "Save" sends the form in any case. Otherwise a value that differs with each load could never be changed.
  for (const sTitle of ['Walk', 'Hike']) answerReload({ sTitle })
  answer({})
  await form.save()
  expect(alert).toHaveBeenLastCalledWith(expect.stringContaining('changed elsewhere'))
  expect(site.asked('job/edit')).toEqual([])
  expect(form.data.sTitle).toBe('Jog')
  await form.save()
  expect(site.asked('job/edit')).toMatchObject([{ sTitle: 'Jog' }])
})

it.each<[string, (load: number) => unknown, unknown]>([
  ['the address of a picture', load => `<p>Hi <img src="/a.png?key=${load}" /></p>`, '<p>Hello</p>'],
  ['the counter of a record', load => [{ iId: 1, iViews: load }, { iId: 2 }], [{ iId: 2 }]],
])('finds no conflict if only %s differs after each load', async (_what, load, entered) => {
  const { site, form, answer, answerReload } = await open('7', { ...item, sUnknown: load(1) as string })
  Object.assign(form.data, { sUnknown: entered })
  answerReload({ sUnknown: load(2) })
  answer({})
  await form.save()
  expect(site.asked('job/edit')).toMatchObject([{ sUnknown: entered }])
})

it('finds no conflict with its own values if it was opened again before they were sent', async () => {
  const { site, form, answerReload, close } = await open('7')
  form.data.sTitle = 'Jog'
  let sendNewest: (reply: object) => void
  site.next('job/form_edit', { reply: new Promise(done => (sendNewest = done)) })
  const saving = form.save()
  await expect.poll(() => site.asked('job/form_edit')).toHaveLength(2)
  close()
  answerReload()
  const again = makeJob('7')
  await expect.poll(() => again.data.sTitle).toBe('Jog')
  again.data.sTitle = 'Swim'
  site.next('job/edit', { reply: {} }, 2)
  for (let i = 0; i < 4; i++) answerReload({ sTitle: 'Jog' })
  sendNewest!({ levels, aItem: item })
  await saving
  await again.save()
  expect(site.asked('job/edit')).toMatchObject([{ sTitle: 'Jog' }, { sTitle: 'Swim' }])
})

it.each<[string, Fault, object[]]>([
  ['is sent as it is if the newest values get lost', 'lose', [{ sTitle: 'Jog' }]],
  ['is sent as it is if the newest values take too long', { reply: new Promise(() => {}) }, [{ sTitle: 'Jog' }]],
  ['is not sent if what it edits was deleted', { reply: { error_code: 1, error_message: 'Gone' } }, []],
])('%s', async (_what, fault, sent) => {
  const { site, form, alert, answer } = await open('7')
  form.data.sTitle = 'Jog'
  site.next('job/form_edit', fault)
  answer({})
  const versionBefore = getDataVersion()
  await form.save()
  // The previous screen must not go on showing what was deleted.
  expect(getDataVersion()).toBeGreaterThan(versionBefore)
  expect(site.asked('job/edit')).toMatchObject(sent)
  expect(alert.mock.calls).toEqual(sent.length ? [] : [['Gone']])
})

it('offers an option that was created on another screen, and keeps what the member has entered', async () => {
  const site = mockSite()
  visits.value = [1]
  site.next('job/form_add', { reply: { levels: [] } })
  const form = makeJob()
  await expect.poll(() => form.isReady).toBe(true)
  form.data.sTitle = 'Nurse'
  visits.value = [2, 1]
  markAllOutdated()
  site.next('job/form_add', { reply: { levels } })
  visits.value = [1]
  await expect.poll(() => form.data).toMatchObject({ sTitle: 'Nurse', sLevelId: 1 })
})

it('waits until a selected photo is ready before it is sent, even if the member has left', async () => {
  const { site, form } = await open()
  let pick = () => {}
  trackPickedPhoto(new Promise<void>(done => (pick = done)).then(() => void (form.data.sTitle = 'Nurse')))
  const saves = [form.save(), form.save()]
  expect(form.isProcessing).toBe(true)
  expect(site.asked('job/add')).toEqual([])
  form.closed = true
  pick()
  await Promise.all(saves)
  expect(site.asked('job/add')).toMatchObject([{ sTitle: 'Nurse' }])
})

it('updates a list that has loaded while the form was being saved', async () => {
  const site = mockSite()
  mockDialogs()
  site.next('poll/create', 'slow')
  const scope = effectScope()
  const form = scope.run(
    () => new Form({ data: { sTitle: 'Tea?', aOptions: ['Yes', 'No'] }, fields: [], api: 'poll/create' }),
  )!
  const saving = form.save()
  scope.stop()
  const list = new ListController({
    apiService: 'poll/fetch',
    itemModel: Model,
    query: { iAmountOfPoll: 2 },
  })
  await list.loadMore()
  expect(list.items[0]!.getTitle()).not.toBe('Tea?')
  await saving
  await expect.poll(() => list.items[0]!.getTitle()).toBe('Tea?')
})

it('opens with the values that were saved last, even if they are still being sent', async () => {
  const site = mockSite()
  mockDialogs()
  vi.spyOn($history, 'back').mockReturnValue()
  const data = { iJournalId: '502' }
  const open = () =>
    new Form({
      load: { api: 'goal/journalItemEdit', data, method: 'get' },
      data: { ...data },
      fill: ({ title, description }) => ({ sTitle: title, sDescription: description }),
      fields: [{ name: 'sDescription', label: 'Text' }],
      api: 'goal/journalEdit',
    })
  const form = open()
  await expect.poll(() => form.isReady).toBe(true)
  form.data.sDescription = 'Later'
  site.next('goal/journalEdit', 'slow')
  void form.save()
  await expect.poll(() => site.asked('goal/journalEdit')).toHaveLength(1)
  const again = open()
  await expect.poll(() => again.isReady).toBe(true)
  expect(again.data.sDescription).toContain('Later')
})

it.each([
  ['is today again', {}, { day: '2027-03-07', time: '09:00' }],
  ['stays if the member has changed the time', { time: '18:00' }, { day: '2027-03-05', time: '18:00' }],
])('begins with a day that %s when they come back to a new form after two days', async (_what, entered, expected) => {
  vi.useFakeTimers({ now: new Date(2027, 2, 5, 9), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const form = new Form({
    fields: () => [
      { name: 'day', label: 'Day', kind: 'date', initial: dayjs().format('YYYY-MM-DD') },
      { name: 'time', label: 'Time', kind: 'time', initial: dayjs().format('HH:mm') },
    ],
  })
  Object.assign(form.data, entered)
  vi.setSystemTime(new Date(2027, 2, 7, 9))
  for (device.isInBackground of [true, false]) await nextTick()
  expect(form.data).toEqual(expected)
})

it('is sent after another form about the same item that was saved before it', async () => {
  const { site, form, answerReload } = await open('7')
  for (let i = 0; i < 3; i++) answerReload()
  const again = makeJob('7')
  await expect.poll(() => again.isReady).toBe(true)
  form.data.sTitle = 'Swim'
  again.data.sTitle = 'Walk'
  site.next('job/edit', 'slow')
  const saves = [form.save(), again.save()]
  await expect.poll(() => site.asked('job/edit')).toMatchObject([{ sTitle: 'Swim' }])
  await Promise.all(saves)
  expect(site.asked('job/edit')[1]).toMatchObject({ sTitle: 'Walk' })
})

it('restores the time along with a changed day', () => {
  const fields = [
    { name: 'day', label: 'Day', kind: 'date' },
    { name: 'time', label: 'Time', kind: 'time' },
  ] as const
  const data = { day: '2026-12-25', time: '18:00' }
  restoreKeptForm([...fields], data, { changed: ['title'], values: { day: '2026-12-24', time: '10:00' } }, true)
  expect(data.time).toBe('18:00')
  restoreKeptForm([...fields], data, { changed: ['day'], values: { day: '2026-12-31', time: '10:00' } }, true)
  expect(data).toMatchObject({ day: '2026-12-31', time: '10:00' })
})
