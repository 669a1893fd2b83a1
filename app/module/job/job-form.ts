import { isSameId, isSet, readList } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import { toTypedText, unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { readPlace, toPlaceFields } from '@/global/base/form/place'
import { getDefaultCurrency } from './default-currency'
import NoCompany from './no-company.vue'

/**
 * Converts a job from the site into the values of the form. Many fields have one name in the response and another in
 * the request. A field that the site hasn't sent stays undefined, so that it isn't sent back either.
 */
function readFormValues({ aItem: job, currency_options }: Record<string, any>): object {
  const isNegotiable = isSet(job.bIsNegotiable)
  return {
    iCompanyId: job.oCompany?.iCompanyId,
    sTitle: unescapeHTML(job.sTitle),
    sDescription: toTypedText(job.sDescription),
    sDesiredSkills: toTypedText(job.sSkillExperience),
    iIndustryId: job.iIndustryId,
    sLevelId: job.iLevel,
    sTypeId: job.iJobType,
    sLanguage: unescapeHTML(job.sLanguagePreferer),
    sEducationId: job.sEducationPrefer,
    ...(!isNegotiable && { sSalaryFrom: job.fSalaryFrom, sSalaryTo: job.fSalaryTo }),
    sCurrencyId: job.sSalaryCurrency || getDefaultCurrency(currency_options),
    iNegotiable: isNegotiable ? 1 : 0,
    place: readPlace(job.sLocation, job.sLat, job.sLong),
    // In spite of its name, this isn't the place. The site gets it back unchanged.
    aLocation: job.aLocation,
    sAuthView: job.sAuthView,
    sAuthComment: job.sAuthComment,
    sTags: unescapeHTML(job.sTags),
  }
}

/** The form that adds or edits a job. If it's opened from a company's page, that company is selected. */
export default formScreen(({ iJobId, iCompanyId }) => ({
  title: iJobId ? 'Edit Job' : 'Create New Job',
  load: iJobId
    ? { api: 'vtjobposting/form_edit_job', data: { iJobId }, replyNeeds: 'aItem' }
    : { api: 'vtjobposting/form_add_job' },
  data: iJobId ? { iJobId } : {},
  fill: reply => (iJobId ? readFormValues(reply) : undefined),
  fields: ({ iNegotiable }, choices) => {
    const isNegotiable = isSet(iNegotiable)
    const companies = readList(choices.company_options)
    const openedCompany = companies.find(({ id }) => isSameId(id, iCompanyId))
    const hasCompany = iJobId || companies.length
    return [
      {
        name: 'iCompanyId',
        label: 'Company Name',
        hasAsterisk: true,
        kind: hasCompany ? undefined : NoCompany,
        options: choices.company_options,
        // Without `initial`, the first company is selected.
        ...(openedCompany && { initial: openedCompany.id }),
        // This and other fields are shown even if the site sends no options for them.
        show: true,
        validate: () => !hasCompany && 'You need a company of your own to post a job.',
      },
      {
        name: 'sTitle',
        label: 'Job Title',
        placeholder: 'Job Title',
        hasAsterisk: true,
        required: "Job Title is required and can't be empty",
      },
      {
        name: 'sDescription',
        label: 'Job Description',
        placeholder: 'Job Description',
        kind: 'markup',
        hasAsterisk: true,
        required: "Job Description is required and can't be empty",
      },
      {
        name: 'sDesiredSkills',
        label: 'Desired Skills & Experience',
        placeholder: 'Desired Skills & Experience',
        kind: 'markup',
        hasAsterisk: true,
        required: "Desired Skills & Experience is required and can't be empty",
      },
      { name: 'iIndustryId', label: 'Industry', hasAsterisk: true, options: choices.industry_options, show: true },
      { name: 'sLevelId', label: 'Job Level', options: choices.level_options, show: true, half: true },
      { name: 'sTypeId', label: 'Job Type', options: choices.type_options, show: true, half: true },
      { name: 'sLanguage', label: 'Preferred Language', placeholder: 'Preferred Language' },
      { name: 'sEducationId', label: 'Preferred Education', options: choices.education_options, show: true },
      { name: 'sSalaryFrom', label: 'Salary From', kind: 'amount', inputProps: { disabled: isNegotiable }, half: true },
      { name: 'sSalaryTo', label: 'Salary To', kind: 'amount', inputProps: { disabled: isNegotiable }, half: true },
      {
        name: 'sCurrencyId',
        label: 'Currency',
        options: choices.currency_options,
        initial: getDefaultCurrency(choices.currency_options),
        show: true,
        inputProps: { disabled: isNegotiable },
      },
      {
        name: 'iNegotiable',
        label: 'Negotiable',
        kind: 'tick',
        initial: 0,
        onChange: job => {
          if (isSet(job.iNegotiable)) Object.assign(job, { sSalaryFrom: undefined, sSalaryTo: undefined })
        },
      },
      { name: 'place', label: 'Working Place', placeholder: 'Working Place', kind: 'place' },
      { name: 'sAuthView', label: 'View Privacy', options: choices.view_options, isPrivacy: true },
      { name: 'sAuthComment', label: 'Comment Privacy', options: choices.comment_options, isPrivacy: true },
      { name: 'sTags', label: 'Tags (Keywords)', placeholder: 'Tags (Keywords)' },
    ]
  },
  api: iJobId ? 'vtjobposting/edit_job' : 'vtjobposting/add_job',
  body: ({ place, ...job }) => ({ ...job, ...toPlaceFields(place) }),
  next: reply => {
    const id = iJobId || reply.iJobId
    return id ? toAddress('vtjobposting_job', id) : '#/app/vtjobposting_companies/my'
  },
}))
