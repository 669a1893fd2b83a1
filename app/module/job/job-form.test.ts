import { expect, it, vi } from 'vitest'
import { mockDialogs, mockSite } from '../../../site/testing'
import { router } from '@/global/navigation/router'
import companyForm from './company/company-form'
import { getDefaultCurrency } from './default-currency'
import jobForm from './job-form'
import NoCompany from './no-company.vue'

async function open(form: ReturnType<typeof jobForm.make | typeof companyForm.make>) {
  await expect.poll(() => form.isReady || form.hasLoadFailed).toBeTruthy()
  return form
}

function start() {
  const push = vi.spyOn(router, 'push').mockResolvedValue()
  push.mockClear()
  return { site: mockSite(), ...mockDialogs(), push }
}

const choices = Object.fromEntries(
  ['company', 'industry', 'level', 'type', 'education', 'view', 'comment'].map(name => [
    `${name}_options`,
    [{ id: `first ${name}`, title: name }],
  ]),
)
const currency_options = [{ id: 'USD' }, { id: 'EUR', is_default: true }, { id: 'GBP' }]

const aItem = {
  oCompany: { iCompanyId: 3 },
  sTitle: 'Cook &amp; baker',
  sDescription: 'Soup',
  sSkillExperience: 'Salt',
  iIndustryId: 4,
  iLevel: 5,
  iJobType: 6,
  sLanguagePreferer: 'French',
  sEducationPrefer: 7,
  fSalaryFrom: 1000,
  fSalaryTo: 2000,
  sSalaryCurrency: 'GBP',
  aLocation: { code: 8 },
  sAuthView: 'friends',
  sAuthComment: 'nobody',
  sTags: 'a &amp; b',
  sLocation: 'Porto',
  sLat: '41.1',
  sLong: '-8.6',
}
const sent = {
  iJobId: '9',
  iCompanyId: 3,
  sTitle: 'Cook & baker',
  sDescription: 'Soup',
  sDesiredSkills: 'Salt',
  iIndustryId: 4,
  sLevelId: 5,
  sTypeId: 6,
  sLanguage: 'French',
  sEducationId: 7,
  sSalaryFrom: 1000,
  sSalaryTo: 2000,
  sCurrencyId: 'GBP',
  iNegotiable: 0,
  aLocation: { code: 8 },
  sAuthView: 'friends',
  sAuthComment: 'nobody',
  sTags: 'a & b',
  sLocationAddress: 'Porto',
  sLat: 41.1,
  sLong: -8.6,
}
const { sSalaryFrom: _from, sSalaryTo: _to, ...negotiable } = { ...sent, iNegotiable: 1 }
const { sLocationAddress: _address, sLat: _lat, sLong: _long, ...nowhere } = sent

it.each<[string, object, object, object]>([
  ['without changes', {}, {}, sent],
  ['whose salary is negotiable', { bIsNegotiable: 1 }, {}, negotiable],
  ['without a currency', { sSalaryCurrency: '' }, {}, { ...sent, sCurrencyId: 'EUR' }],
  ['whose place the member has removed', {}, { place: undefined }, nowhere],
  [
    'with HTML in its texts',
    { sDescription: '<p>Soup &amp; bread</p>', sSkillExperience: 'Salt<br />&amp; pepper' },
    {},
    { ...sent, sDescription: '<p>Soup &amp; bread</p>', sDesiredSkills: 'Salt\n& pepper' },
  ],
  ['without a place', { sLocation: '', sLat: 0, sLong: 0 }, {}, nowhere],
])('sends back a job %s', async (_how, item, entered, body) => {
  const { site, push } = start()
  // The site sends no privacy options, so the form can't change the job's privacy, and sends it back as it was.
  site.next('vtjobposting/form_edit_job', { reply: { currency_options, aItem: { ...aItem, ...item } } }, 2)
  site.next('vtjobposting/edit_job', { reply: {} })
  const form = await open(jobForm.make({ iJobId: '9' }))
  Object.assign(form.data, entered)
  await form.save()
  expect(site.asked('vtjobposting/edit_job')).toEqual([body])
  expect(push).toHaveBeenCalledWith('/app/vtjobposting_job/9')
})

it('sends a new job with the first option of each field, and without a salary if that is negotiable', async () => {
  const { site, alert, push } = start()
  site.next('vtjobposting/form_add_job', { reply: { ...choices, currency_options } })
  site.next('vtjobposting/add_job', { reply: {} })
  const form = await open(jobForm.make())
  const texts = { sTitle: 'Cook', sDescription: ' ', sDesiredSkills: 'Salt' }
  Object.assign(form.data, texts, { sDescription: '', sSalaryFrom: '1', sSalaryTo: '2', iNegotiable: 1 })
  // The form calls this after a tap on the field.
  form.shownFields.find(({ name }) => name === 'iNegotiable')!.onChange!(form.data)
  await form.save()
  expect(alert).toHaveBeenCalledWith("Job Description is required and can't be empty")
  Object.assign(form.data, texts)
  await form.save()
  expect(site.asked('vtjobposting/add_job')).toEqual([
    {
      ...texts,
      iCompanyId: 'first company',
      iIndustryId: 'first industry',
      sLevelId: 'first level',
      sTypeId: 'first type',
      sEducationId: 'first education',
      sCurrencyId: 'EUR',
      iNegotiable: 1,
      sAuthView: 'first view',
      sAuthComment: 'first comment',
    },
  ])
  expect(push).toHaveBeenCalledWith('/app/vtjobposting_companies/my')
})

it('selects the company from whose page the form was opened', async () => {
  const { site } = start()
  const company_options = [{ id: 3 }, { id: 1102 }]
  site.next('vtjobposting/form_add_job', { reply: { ...choices, company_options, currency_options } })
  expect((await open(jobForm.make({ iCompanyId: '1102' }))).data).toMatchObject({ iCompanyId: 1102 })
})

it('shows that a job needs a company, and sends none without one', async () => {
  const { site, alert } = start()
  site.next('vtjobposting/form_add_job', { reply: { ...choices, company_options: [], currency_options } })
  const form = await open(jobForm.make())
  expect(form.shownFields[0]!.kind).toBe(NoCompany)
  Object.assign(form.data, { sTitle: 'Cook', sDescription: 'Soup', sDesiredSkills: 'Salt' })
  await form.save()
  expect(alert).toHaveBeenCalledWith('You need a company of your own to post a job.')
  expect(site.asked('vtjobposting/add_job')).toEqual([])
})

it.each([
  [undefined, ''],
  [[{ id: 1 }, { id: 2 }], 1],
  [
    [
      { id: 1, is_default: 1 },
      { id: 2, is_default: true },
      { id: 3, is_default: '0' },
    ],
    2,
  ],
])('selects the default currency of %j', (options, chosen) => {
  expect(getDefaultCurrency(options)).toBe(chosen)
})

it.each([
  ['example.com', 'http://example.com'],
  ['https://example.com', 'https://example.com'],
  ['gopher://example.com', 'http://gopher://example.com'],
  ['', ''],
])('completes the website "%s" of a company, and sends no pictures if none were added', async (website, sWebsite) => {
  const { site } = start()
  const form = await open(companyForm.make({ iCompanyId: '1102' }))
  Object.assign(form.data, { sWebsite: website })
  await form.save()
  expect(site.asked('vtjobposting/edit_company')).toEqual([
    {
      iCompanyId: '1102',
      iIndustryId: 3,
      sTitle: 'Two Wheels Workshop',
      sDescription: 'We mend what others throw away.\nBicycles mostly, a wheelchair now and then, once a carousel.',
      sWebsite,
      sSizeFrom: '11',
      sSizeTo: '50',
      sContactName: 'Ana Prado',
      sContactEmail: 'work@example.com',
      sContactPhone: '+351 22 555 0148',
      sContactFax: '',
      sAuthView: 'everyone',
      sLocationAddress: 'Rua das Flores 48, Porto, Portugal',
      sLat: 41.1456,
      sLong: -8.6109,
    },
  ])
})

it.each([
  ['job', 'vtjobposting/form_edit_job', () => jobForm.make({ iJobId: '1202' })],
  ['company', 'vtjobposting/form_edit_company', () => companyForm.make({ iCompanyId: '1102' })],
])('refuses to save a %s that is missing in the response', async (_what, api, make) => {
  const { site } = start()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  site.next(api, { reply: { industry_options: [], aItem: false } })
  expect(await open(make())).toMatchObject({ isReady: false, hasLoadFailed: true })
})
