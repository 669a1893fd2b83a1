import { expect, it } from 'vitest'
import { companiesOf, jobsOf } from '../site/content/jobs.ts'
import type { Site } from '../site/site.ts'
import { openApp } from './app.ts'

it('finds a job, saves it and follows its company', async () => {
  const { page, site, go } = await openApp({
    at: '#/app/vtjobposting_jobs',
    // The options of the search are lost at first. The search panel requests them again when it opens.
    prepare: site => site.next('vtjobposting/form_search_jobs', 'lose'),
  })
  const open = () => page.getByRole('button', { name: 'Actions' }).first().tap()
  const choose = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  await page.getByText('Bicycle mechanic').waitFor()
  await page.getByRole('button', { name: 'Search' }).tap()
  await expect.poll(() => page.getByLabel('Currency').locator(':checked').textContent()).toBe('EUR')
  await page.getByPlaceholder('Search jobs...').fill('nurse ')
  await page.getByRole('button', { name: 'Search' }).last().tap()
  await page.getByText('Bicycle mechanic').waitFor({ state: 'detached' })
  expect(site.asked('vtjobposting/fetch_jobs').find(({ sSearch }) => sSearch)).toEqual({
    iPage: '1',
    iLimit: '10',
    sSalaryFrom: '0',
    sSalaryCurrency: 'EUR',
    sSearch: 'nurse',
    sLevel: 'all',
    sType: 'all',
  })

  await go('#/app/vtjobposting_job/1201', () => page.getByText('Night nurse').tap())
  await choose('Save')
  await page.getByText('Job successfully saved').waitFor()
  expect(site.asked('vtjobposting/save_job')).toEqual([{ iJobId: 1201 }])
  await open()
  await page.getByRole('button', { name: 'Share' }).waitFor()
  expect(await page.getByRole('button', { name: 'Save', exact: true }).count()).toBe(0)
  await choose('Cancel')

  await go('#/app/vtjobposting_company/1101', () => page.getByRole('link', { name: 'Northern Valley Hospital' }).tap())
  await choose('Follow')
  await page.getByText('Followed successfully').waitFor()
  await open()
  await page.getByRole('button', { name: 'Unfollow' }).waitFor()
  await choose('Cancel')

  await go('#/app/vtjobposting_companies/following')
  const row = page.getByRole('listitem').filter({ hasText: 'Northern Valley Hospital' })
  await row.getByRole('button', { name: 'Actions' }).tap()
  await choose('Unfollow')
  await row.waitFor({ state: 'detached' })
})

it('rejects an application for a job, adds a note to it, and writes to the applicant', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtjobposting_companies/my' })
  const row = (text: string) => page.getByRole('listitem').filter({ hasText: text })
  const choose = async (text: string, name: string) => {
    await row(text).getByRole('button', { name: 'Actions' }).tap()
    await page.getByRole('button', { name, exact: true }).tap()
  }
  const ok = page.getByRole('button', { name: 'OK' })
  await go('#/app/vtjobposting_applications/1102', () => choose('Two Wheels Workshop', 'View Applications'))
  site.next('vtjobposting/reject_application', 'refuse')
  await choose('Ana Prado', 'Reject')
  await ok.tap()
  await page.getByText('The site refused this.').waitFor()
  await ok.tap()
  expect(await row('Ana Prado').getByText('Pending', { exact: true }).count()).toBe(1)
  await choose('Ana Prado', 'Reject')
  await ok.tap()
  await row('Ana Prado').getByText('Rejected', { exact: true }).waitFor()

  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByLabel('Job', { exact: true }).selectOption('Bicycle mechanic')
  await row('Marco Bellini').waitFor({ state: 'detached' })
  await expect
    .poll(() => site.asked('vtjobposting/fetch_applications').at(-1))
    .toMatchObject({ iCompanyId: '1102', iJobId: '1202' })

  await go('#/app/vtjobposting_jobapply/1301', () => row('Ana Prado').getByRole('link').tap())
  const open = async (name: string) => {
    await page.getByRole('button', { name: 'Actions' }).tap()
    await page.getByRole('button', { name, exact: true }).tap()
  }
  await go('#/app/vtjobposting_jobapply/1301/add_note/Ana%20Prado', () => open('Add Note'))
  await page.getByRole('textbox').fill('Bring a spanner.')
  await go('#/app/vtjobposting_jobapply/1301', () => page.getByRole('button', { name: 'Save' }).tap())
  await page.getByText('Bring a spanner.').waitFor()

  await go('#/app/messages/add/vtjobposting/1301/2/Ana%20Prado', () => open('Message'))
  await page.getByLabel('Subject').fill('Friday?')
  await page.getByLabel('Message').fill('At ten.')
  await page.getByRole('button', { name: 'Send' }).tap()
  await expect.poll(() => site.asked('message/compose')).toMatchObject([{ sUserIds: '2', sModule: 'vtjobposting' }])
})

it('finishes a job that was begun on the page of a company, finds it in the feed, and deletes it', async () => {
  const { page, site, go } = await openApp({ at: '#/app/vtjobposting_jobs/add/1102' })
  const save = page.getByRole('button', { name: 'Save' })
  await page.getByLabel('Job Title').fill('Wheel builder')
  await go('#/app/vtjobposting_jobs')
  await page.getByRole('button', { name: 'Add' }).tap()
  await go('#/app/vtjobposting_jobs/add/1102', () => page.getByRole('button', { name: 'Create New Job' }).tap())
  await page.getByLabel('Job Description').fill('Round ones.')
  await page.getByLabel('Desired Skills').fill('A good eye.')
  await page.getByLabel('Salary From').fill('1000')
  await page.getByLabel('Negotiable').check()
  expect(await page.getByLabel('Salary From').inputValue()).toBe('')
  expect(await page.getByLabel('Salary From').isDisabled()).toBe(true)
  await go(/vtjobposting_job\/\d+$/, () => save.tap())
  await page.getByText('Negotiable').waitFor()
  const [sent] = site.asked('vtjobposting/add_job')
  expect(sent).toMatchObject({ iNegotiable: 1, sCurrencyId: 'EUR' })
  expect(sent).not.toHaveProperty('sSalaryFrom')

  await go('#/app/newsfeed')
  await go(/vtjobposting_job\/\d+$/, () => page.getByRole('link', { name: /Wheel builder Round ones/ }).tap())
  await go('#/app/vtjobposting_company/1102/posted_jobs')
  await page.getByRole('button', { name: 'Actions' }).first().tap()
  await page.getByRole('button', { name: 'Delete Job' }).tap()
  await go('#/app/newsfeed', () => page.getByRole('button', { name: 'OK' }).tap())
})

it('still loads all jobs of a company after one of them was ended', async () => {
  const addJobs = (site: Site) => {
    const job = jobsOf(site).find(({ id }) => id === 1202)!
    for (let i = 1; i < 15; i++) jobsOf(site).push({ ...job, id: 1900 + i, title: `Helper ${i}.` })
  }
  const { page } = await openApp({ at: '#/app/vtjobposting_company/1102/posted_jobs', prepare: addJobs })
  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByLabel('Status').selectOption('Published')
  await page.getByRole('button', { name: 'Search' }).last().tap()
  const first = page.getByRole('listitem').first()
  await page.getByText('Carousel engineer').waitFor({ state: 'detached' })
  await first.getByRole('button', { name: 'Actions' }).tap()
  await page.getByRole('button', { name: 'End', exact: true }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await first.getByText('Ended', { exact: true }).waitFor()
  const countAll = async () => {
    await page.getByRole('listitem').last().scrollIntoViewIfNeeded()
    return page.getByText(/^Helper/).count()
  }
  await expect.poll(countAll).toBe(14)
})

it('creates a company with a logo, and deletes it', async () => {
  const { page, site, go, path } = await openApp({ at: '#/app/vtjobposting_companies/add' })
  const picture = await page.screenshot({ type: 'jpeg' })
  const texts = { 'Company Name': 'Soup & Sons', Description: 'Hot.', Name: 'Jo', 'Email Address': 'jo', Phone: '1' }
  for (const [label, text] of Object.entries(texts)) await page.getByLabel(`* ${label}`, { exact: true }).fill(text)
  await page.getByRole('button', { name: 'Add Photos' }).first().tap()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Select From Gallery' }).tap()
  await (await chooser).setFiles({ name: 'a.jpg', mimeType: 'image/jpeg', buffer: picture })
  await page.getByRole('button', { name: 'Remove photo' }).waitFor()
  const save = page.getByRole('button', { name: 'Save' })
  await save.tap()
  await page.getByText('Email Address is not valid').first().waitFor()
  await page.getByRole('button', { name: 'OK' }).tap()
  await page.getByLabel('Email Address').fill('jo@example.com')
  await go(/vtjobposting_company\/\d+$/, () => save.tap())
  await page.getByRole('heading', { name: 'Soup & Sons' }).waitFor()
  const [sent] = site.asked('vtjobposting/add_company')
  expect(sent!.sProfilePhoto).toMatch(/^data:image\/jpeg;base64,/)
  expect(sent).not.toHaveProperty('sCoverPhoto')

  const address = path()
  await go(`${address}/jobs`, () => page.getByRole('tab', { name: 'Jobs' }).tap())
  await page.getByRole('button', { name: 'Actions' }).tap()
  await page.getByRole('button', { name: 'Delete Company' }).tap()
  await page.getByRole('button', { name: 'OK' }).tap()
  await expect.poll(path).not.toContain(address)
})

it('returns to a job for which the member had to create a company, and selects that', async () => {
  const { page, go } = await openApp({
    at: '#/app/vtjobposting_jobs/add',
    prepare: site => companiesOf(site).forEach(company => (company.owner = 3)),
  })
  const save = page.getByRole('button', { name: 'Save' })
  const openCompanyForm = () => go(/companies\/add/, () => page.getByRole('link', { name: 'Create New Company' }).tap())
  await page.getByLabel('Job Title').fill('Baker')
  await openCompanyForm()
  await go('#/app/vtjobposting_jobs/add', () => page.getByRole('button', { name: 'Back' }).tap())
  await openCompanyForm()
  for (const [label, text] of Object.entries({ 'Company Name': 'Bread & Co', Description: 'We bake.', Phone: '7' }))
    await page.getByLabel(label).fill(text)
  await page.getByLabel('* Name').fill('Joana')
  await page.getByLabel('Email Address').fill('joana@example.com')
  await go('#/app/vtjobposting_jobs/add', () => save.tap())
  await expect.poll(() => page.getByLabel('Company Name').locator(':checked').textContent()).toBe('Bread & Co')
  expect(await page.getByLabel('Job Title').inputValue()).toBe('Baker')
})

it('goes back beyond the applications for a deleted job, and beyond the jobs of a deleted company', async () => {
  const { page, go } = await openApp({ at: '#/app/vtjobposting_companies/my' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()
  await go('#/app/vtjobposting_applications/1102')
  await go('#/app/vtjobposting_jobapply/1302', () => page.getByText('Marco Bellini').tap())
  await go('#/app/vtjobposting_job/1203', () => page.getByRole('link', { name: 'Apprentice' }).tap())
  await tap('Actions')
  await tap('Delete Job')
  await go('#/app/vtjobposting_applications/1102', () => tap('OK'))

  await go('#/app/vtjobposting_company/1102/posted_jobs')
  await go('#/app/vtjobposting_job/1202', () => page.getByText('Bicycle mechanic').tap())
  await go('#/app/vtjobposting_company/1102', () => page.getByRole('link', { name: 'Two Wheels Workshop' }).tap())
  await tap('Actions')
  await tap('Delete Company')
  await go('#/app/vtjobposting_companies/my', () => tap('OK'))
})
