import { readOptions } from '@/global/base/form/form-settings'
import { readList, readText, whole } from '@/global/base/item/values'
import { t } from '@/global/language/language'
import { toAddress } from '@/global/navigation/address'
import type { Reply } from '@/global/request/reply'
import { unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { getPrivacyFields } from '@/global/ui/form/privacy-fields'

const edited = 'id,title,desc,category,bCanEdit,categoryOptions,auth,viewOptions,commentOptions,imgNormal'

const readGroup = ({ sTitle, sDescription, iCategoryId, auth }: Reply) => ({
  sTitle: unescapeHTML(sTitle),
  sDescription: readText(sDescription),
  iCategoryId: whole(iCategoryId),
  auth_view: auth?.view,
  auth_comment: auth?.comment,
})

/** A new group, or a change of an old one. */
export default formScreen(({ iGroupId }) => ({
  title: iGroupId ? 'Edit Group' : 'Add Group',
  load: iGroupId
    ? { api: 'group/detail', method: 'get', data: { iGroupId, fields: edited }, needs: 'sTitle' }
    : { api: 'group/formadd' },
  data: iGroupId ? { iGroupId } : { iSearch: 1 },
  fill: reply => (iGroupId ? readGroup(reply) : undefined),
  fields: ({ iCategoryId }, { sDescription, categoryOptions, ...choices }) => [
    { name: 'sTitle', label: 'Group Name', placeholder: 'Name', required: 'Please enter group name.', start: '' },
    {
      name: 'sDescription',
      label: 'Description',
      placeholder: 'Description',
      kind: 'markup',
      start: '',
    },
    {
      name: 'iCategoryId',
      label: 'Category',
      // A group without one has 0.
      options: [[iCategoryId === 0 ? 0 : null, 'All Categories'], ...readList(categoryOptions)],
      start: 0,
      show: readOptions(categoryOptions).length,
    },
    ...getPrivacyFields(choices, 'everyone', 'registered'),
    { name: 'photoPath', label: 'Main Photo', kind: 'picture' },
  ],
  api: iGroupId ? 'group/edit' : 'group/create',
  file: 'photoPath',
  // What is null stays out of an upload, and the site would keep the last category.
  body: data => ({
    ...data,
    iCategoryId: data.photoPath && data.iCategoryId === null ? 0 : data.iCategoryId,
  }),
  sending: { toast: reply => reply.message || t('Group has been updated successfully') },
  next: ({ iGroupId: id = iGroupId }) => (id ? toAddress('group', id) : '#/app/groups/my'),
}))
