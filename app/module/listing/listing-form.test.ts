import { expect, it, onTestFinished, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { $history, router } from '@/global/navigation/router'
import listingForm from './listing-form'

async function open(props: object, reply?: object) {
  vi.useFakeTimers({ now: new Date(2027, 2, 31, 23, 30), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const site = mockSite()
  const { alert } = mockDialogs()
  if (reply) site.next('vtlisting/formedit', { reply }, 2)
  vi.spyOn(router, 'push').mockResolvedValue()
  vi.spyOn($history, 'back').mockReturnValue()
  const form = listingForm.make(props)
  await expect.poll(() => form.isReady).toBe(true)
  return { site, alert, form }
}

const texts = { sTitle: 'Bike', sShortDescription: 'Steel', sDescription: 'Green', sAboutUs: 'Me' }
const entered = { ...texts, sPrice: 0 }
const sent = {
  ...entered,
  iCategoryId: 1,
  sCurrencyId: 'EUR',
  bIsEnd: 0,
  end_date: '2027-03-31',
  end_time: '23:30:00',
  sAuthView: 'everyone',
}

it.each([
  ['with the initial values of the form', {}, {}],
  ['with an end date', { bIsEnd: '1', end_date: '04-02-2027' }, { bIsEnd: '1', end_date: '04-02-2027' }],
  [
    'with a place',
    { aLocation: { address: 'Porto', lat: 41.1, long: -8.6 } },
    { sLocation: 'Porto', sLat: 41.1, sLong: -8.6 },
  ],
])('posts a new listing %s', async (_how, more, also) => {
  const { site, form } = await open({})
  Object.assign(form.data, entered, more)
  await form.save()
  expect(site.asked('vtlisting/add')).toEqual([{ ...sent, ...also }])
})

it.each([
  [{}, null, 1],
  [{}, -1, 0],
  [{ id: '802' }, -1, 1],
  [{ id: '802' }, 0, 0],
])('for %j and the price %s, it shows %i errors', async (props, sPrice, faults) => {
  const { alert, form } = await open(props)
  Object.assign(form.data, texts, { sPrice })
  await form.save()
  expect(alert.mock.calls).toEqual(Array(faults).fill(['Price is required and is numeric']))
})

const past = { bIsEnd: 1, end_date: '2027-03-31', end_time: '23:30:00' }
const endedListing = { fPrice: 1, iEndDate: new Date(2027, 2, 31, 23, 30).getTime() / 1000 }
it.each([
  ['ends as soon as it is posted', undefined, past, 1],
  ['ends a minute later', undefined, { ...past, end_date: '04-01-2027', end_time: '00:00:00' }, 0],
  ['has already ended', endedListing, {}, 0],
  ['has already ended and gets another end in the past', endedListing, { end_time: '08:00:00' }, 1],
])('checks the end of a listing that %s', async (_how, aItem, entered, faults) => {
  const { alert, form } = await open(aItem ? { id: '802' } : {}, aItem && { aItem })
  Object.assign(form.data, texts, { sPrice: 1 }, entered)
  await form.save()
  expect(alert).toHaveBeenCalledTimes(faults)
})

it('sends the unchanged fields of a listing back as they were', async () => {
  const iEndDate = new Date(2027, 4, 2, 8, 5).getTime() / 1000
  const aItem = {
    sTitle: 'Tea &amp; cake',
    sShortDesc: '',
    sDesc: '<p>Tea &amp; cake</p>',
    sAboutUs: 'Tea &amp;<br />cake',
    fPrice: '12.50',
    sCurrency: 'GBP',
    iCategoryId: 2,
    iEndDate,
    sLocation: '0',
    auth: { view: 'owner' },
  }
  const { site, form } = await open({ id: '802' }, { aItem })
  form.data.sShortDescription = 'c'
  await form.save()
  expect(site.asked('vtlisting/edit')).toEqual([
    {
      iListingId: '802',
      sTitle: 'Tea & cake',
      sShortDescription: 'c',
      sDescription: '<p>Tea &amp; cake</p>',
      sAboutUs: 'Tea &amp;<br />cake',
      sPrice: 12.5,
      sCurrencyId: 'GBP',
      iCategoryId: 2,
      bIsEnd: 1,
      end_date: '2027-05-02',
      end_time: '08:05:00',
      sAuthView: 'owner',
    },
  ])
})

it("doesn't warn of a conflict over the end that the member gives a listing without one", async () => {
  const reply = { aItem: { ...texts, fPrice: 1, iEndDate: 0 } }
  const { site, alert, form } = await open({ id: '802' }, reply)
  form.data.bIsEnd = '1'
  form.shownFields.find(({ name }) => name === 'bIsEnd')!.onChange?.(form.data)
  expect(form.data).toMatchObject({ end_date: '2027-03-31', end_time: '23:30:00' })
  form.data.end_time = '23:50:00'
  vi.setSystemTime(new Date(2027, 2, 31, 23, 40))
  site.next('vtlisting/formedit', { reply })
  await form.load()
  expect(alert).not.toHaveBeenCalled()
  expect(form.data.end_time).toBe('23:50:00')
})

it('reads a missing price as 0', async () => {
  const { form } = await open({ id: '802' }, { aItem: texts })
  expect(form.data.sPrice).toBe(0)
})

it('refuses to save a listing that is missing in the response', async () => {
  const site = mockSite()
  site.next('vtlisting/formedit', { reply: { aItem: false } })
  vi.spyOn(console, 'error').mockReturnValue()
  const form = listingForm.make({ id: '802' })
  await expect.poll(() => form.hasLoadFailed).toBe(true)
  expect(form.isReady).toBe(false)
})
