import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { router } from '@/global/navigation/router'
import eventForm from './event-form'

const untouched = {
  title: 'Soup',
  description: '',
  start_date: '2027-03-31',
  start_time: '23:30:00',
  end_date: '2027-04-01',
  end_time: '00:30:00',
  host: '',
  location: '',
  auth_view: 'everyone',
  auth_comment: 'everyone',
}

async function open(props: object) {
  vi.useFakeTimers({ now: new Date(2027, 2, 31, 23, 30), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const site = mockSite()
  const { alert } = mockDialogs()
  vi.spyOn(router, 'push').mockResolvedValue()
  const form = eventForm.make(props)
  await expect.poll(() => form.isReady).toBe(true)
  return { site, alert, form }
}

it.each([
  ['as the form fills them in', {}, {}, untouched],
  [
    'for a group',
    { sParentType: 'group', iParentId: '42' },
    {},
    { ...untouched, parent_type: 'group', parent_id: '42' },
  ],
  ['with one day picked', {}, { start_date: '03-30-2027' }, { ...untouched, start_date: '03-30-2027' }],
  ['with the category taken back', {}, { category_id: null }, { ...untouched, category_id: null }],
])('sends a new event %s', async (_how, props, entered, sent) => {
  const { site, form } = await open(props)
  Object.assign(form.data, { title: 'Soup' }, entered)
  await form.save()
  expect(site.asked('event/create')).toEqual([sent])
})

type Picked = [field: 'start_date' | 'start_time' | 'end_date' | 'end_time', value: string]

// The event begins on 31 March at 23:30, and takes an hour.
it.each<[what: string, picked: Picked[], end: string]>([
  ['keeps the length of an event that moves to another day', [['start_date', '04-10-2027']], '2027-04-11 00:30:00'],
  ['keeps the length of an event that begins earlier', [['start_time', '18:00:00']], '2027-03-31 19:00:00'],
  [
    'moves the end back if the start was in the wrong month only for a moment',
    [
      ['start_date', '07-10-2027'],
      ['end_date', '07-12-2027'],
      ['end_time', '01:30:00'],
      ['start_date', '04-10-2027'],
    ],
    '2027-04-12 01:30:00',
  ],
  [
    'keeps the length of a weekend of which the day and then the time are corrected',
    [
      ['end_date', '04-02-2027'],
      ['start_date', '04-01-2027'],
      ['start_time', '22:30:00'],
    ],
    '2027-04-02 23:30:00',
  ],
  [
    'leaves an end that lies before the start, so that the member can correct either of them',
    [
      ['end_date', '03-20-2027'],
      ['start_date', '03-21-2027'],
      ['start_date', '03-19-2027'],
    ],
    '03-20-2027 00:30:00',
  ],
])('%s', async (_what, picked, end) => {
  const { form } = await open({})
  for (const [name, value] of picked) {
    const field = form.shownFields.find(field => field.name === name)!
    form.data[name] = value
    field.onChange?.(form.data)
  }
  expect(`${form.data.end_date} ${form.data.end_time}`).toBe(end)
})

it('keeps the hours of a weekend that is moved away from a change of the clocks', async () => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  onTestFinished(() => void vi.unstubAllEnvs())
  const { form } = await open({})
  const weekend = { start_date: '03-26-2027', start_time: '18:00:00', end_date: '03-28-2027', end_time: '16:00:00' }
  Object.assign(form.data, weekend)
  const { onChange } = form.shownFields.find(({ name }) => name === 'start_date')!
  form.data.start_date = '04-02-2027'
  onChange?.(form.data)
  expect(form.data).toMatchObject({ end_date: '2027-04-04', end_time: '16:00:00' })
})

it('fills in the form as the event was written, and sends 0 for no category if there is a picture, too', async () => {
  const { site, form } = await open({ id: '502' })
  expect(form.data).toMatchObject({ title: 'Plan the year & eat soup', category_id: 2 })
  Object.assign(form.data, { category_id: null, photoPath: '/soup.jpg' })
  await form.save()
  expect(site.asked('event/edit')).toMatchObject([{ title: 'Plan the year & eat soup', category_id: '0' }])
})

it.each([
  ['03-31-2027', '23:30:00', 'End Time must be greater than Start Time.'],
  ['2027-03-31', '23:31:00', undefined],
  ['04-01-2027', '00:00:00', undefined],
])('an event that ends on %s at %s', async (end_date, end_time, fault) => {
  const { site, alert, form } = await open({})
  Object.assign(form.data, { title: 'Soup', end_date, end_time })
  await form.save()
  expect(alert.mock.calls).toEqual(fault ? [[fault]] : [])
  expect(site.asked('event/create')).toHaveLength(fault ? 0 : 1)
})
