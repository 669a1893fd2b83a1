import { readText } from '@/global/request/values'
import { toDataUrl } from '@/global/file/camera'
import { toAddress } from '@/global/navigation/address'
import { completeUrl, toTypedText, unescapeHTML } from '@/global/text/markup'
import { isEmail } from '@/global/text/validator'
import { formScreen } from '@/global/ui/form/form-screen'
import { readPlace, toPlaceFields } from '@/global/base/form/place'

function readFormValues(company: Record<string, any>): object {
  const { name, email, phone, fax } = company.aContact || {}
  return {
    iIndustryId: company.iIndustryId || '',
    sTitle: unescapeHTML(company.sTitle),
    sDescription: toTypedText(company.sDescription),
    place: readPlace(company.sLocation, company.sLat, company.sLong),
    sWebsite: readText(company.sWebsite),
    sSizeFrom: readText(company.sSizeFrom),
    sSizeTo: readText(company.sSizeTo),
    sContactName: unescapeHTML(name),
    sContactEmail: readText(email),
    sContactPhone: readText(phone),
    sContactFax: readText(fax),
    sAuthView: company.sAuthView || '',
  }
}

/** The form that adds or edits a company. With `isForJob`, it leads back to the job for which the member needs the company. */
export default formScreen(({ iCompanyId, isForJob }) => ({
  title: iCompanyId ? 'Edit Company' : 'Create New Company',
  backArrow: isForJob && '#/app/vtjobposting_jobs/add',
  load: iCompanyId
    ? { api: 'vtjobposting/form_edit_company', data: { iCompanyId }, replyNeeds: 'aItem' }
    : { api: 'vtjobposting/form_add_company' },
  data: iCompanyId ? { iCompanyId } : {},
  fill: ({ aItem }) => (iCompanyId ? readFormValues(aItem) : undefined),
  fields: (_company, { industry_options, view_options }) => [
    // Shown even if the site sends no options, because the field is required.
    { name: 'iIndustryId', label: 'Industry', hasAsterisk: true, options: industry_options, show: true },
    {
      name: 'sTitle',
      label: 'Company Name',
      placeholder: 'Company Name',
      hasAsterisk: true,
      required: "Company Name is required and can't be empty",
    },
    {
      name: 'sDescription',
      label: 'Description',
      placeholder: 'Description',
      kind: 'markup',
      hasAsterisk: true,
      required: "Description is required and can't be empty",
    },
    { name: 'place', label: 'Full Address', placeholder: 'Full Address', kind: 'place' },
    { name: 'sWebsite', label: 'Website', placeholder: 'Website', kind: 'web' },
    { name: 'sSizeFrom', label: 'Company Size From', kind: 'amount', half: true },
    { name: 'sSizeTo', label: 'Company Size To', kind: 'amount', half: true },
    {
      name: 'sContactName',
      label: 'Name',
      placeholder: 'Name',
      heading: 'Contact Information',
      hasAsterisk: true,
      required: "Name is required and can't be empty",
    },
    {
      name: 'sContactEmail',
      label: 'Email Address',
      placeholder: 'Email Address',
      kind: 'email',
      hasAsterisk: true,
      required: "Email Address is required and can't be empty",
      validate: email => !isEmail(email) && 'Email Address is not valid',
    },
    {
      name: 'sContactPhone',
      label: 'Phone',
      placeholder: 'Phone',
      kind: 'phone',
      hasAsterisk: true,
      required: "Phone is required and can't be empty",
      half: true,
    },
    { name: 'sContactFax', label: 'Fax', placeholder: 'Fax', kind: 'phone', half: true },
    { name: 'sAuthView', label: 'View Privacy', options: view_options, isPrivacy: true },
    { name: 'sProfilePhoto', label: 'Profile Photo', kind: 'picture', half: true },
    { name: 'sCoverPhoto', label: 'Cover Photo', kind: 'picture', half: true },
  ],
  api: iCompanyId ? 'vtjobposting/edit_company' : 'vtjobposting/add_company',
  // Done here and not in `body`, so that the member sees the completed address.
  beforeSending: company => {
    if (company.sWebsite) company.sWebsite = completeUrl(company.sWebsite)
  },
  body: async ({ place, sProfilePhoto, sCoverPhoto, ...company }) => ({
    ...company,
    ...toPlaceFields(place),
    sProfilePhoto: await toDataUrl(sProfilePhoto),
    sCoverPhoto: await toDataUrl(sCoverPhoto),
  }),
  next: reply => {
    if (isForJob) return '#/app/vtjobposting_jobs/add'
    const id = iCompanyId || reply.iCompanyId
    return id ? toAddress('vtjobposting_company', id) : '#/app/vtjobposting_companies/my'
  },
}))
