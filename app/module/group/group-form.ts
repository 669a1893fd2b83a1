import { readInteger, readText } from '@/global/request/values'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Reply } from '@/global/request/reply'
import { unescapeHTML } from '@/global/text/markup'
import { getCategoryField, replaceNullCategory } from '@/global/ui/form/category-field'
import { formScreen } from '@/global/ui/form/form-screen'
import { getPrivacyFields } from '@/global/ui/form/privacy-fields'

const formFields = 'id,title,desc,category,bCanEdit,categoryOptions,auth,viewOptions,commentOptions,imgNormal'

const readFormValues = ({ sTitle, sDescription, iCategoryId, auth }: Reply) => ({
  sTitle: unescapeHTML(sTitle),
  sDescription: readText(sDescription),
  iCategoryId: readInteger(iCategoryId),
  auth_view: auth?.view,
  auth_comment: auth?.comment,
})

/** The form that adds or edits a group. */
export default formScreen(({ iGroupId }) => ({
  title: iGroupId ? 'Edit Group' : 'Add Group',
  load: iGroupId
    ? { api: 'group/detail', method: 'get', data: { iGroupId, fields: formFields }, replyNeeds: 'sTitle' }
    : { api: 'group/formadd' },
  data: iGroupId ? { iGroupId } : { iSearch: 1 },
  fill: reply => (iGroupId ? readFormValues(reply) : undefined),
  fields: ({ iCategoryId }, choices) => [
    { name: 'sTitle', label: 'Group Name', placeholder: 'Name', required: 'Please enter group name.', initial: '' },
    {
      name: 'sDescription',
      label: 'Description',
      placeholder: 'Description',
      kind: 'markup',
      initial: '',
    },
    getCategoryField({ name: 'iCategoryId', chosen: iCategoryId, options: choices.categoryOptions, initial: 0 }),
    ...getPrivacyFields(choices, 'everyone', 'registered'),
    { name: 'photoPath', label: 'Main Photo', kind: 'picture' },
  ],
  api: iGroupId ? 'group/edit' : 'group/create',
  file: 'photoPath',
  body: data => replaceNullCategory(data, 'iCategoryId'),
  sendOptions: { toast: reply => reply.message || t('Group has been updated successfully') },
  next: ({ iGroupId: savedId = iGroupId }) => (savedId ? toAddress('group', savedId) : '#/app/groups/my'),
}))
