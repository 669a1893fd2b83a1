import { unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import PhotoField from '@/module/goal/edit/photo-field.vue'

export default formScreen(({ iInsightId }) => ({
  title: 'Edit',
  isEdit: true,
  backArrow: true,
  load: { api: 'goal/insightItem', data: { iInsightId }, method: 'get' },
  data: { iInsightId },
  // The form has no fields for `sTitle` and `categoryOptions`. It sends them back unchanged.
  fill: ({ photo, title, caption, channel_id, categories }) => ({
    imgSource: photo,
    sTitle: unescapeHTML(title),
    sCaption: unescapeHTML(caption),
    iCategoryId: channel_id,
    categoryOptions: categories,
  }),
  fields: (_data, { categories }) => [
    { name: 'imgSource', label: 'Photo', kind: PhotoField },
    {
      name: 'sCaption',
      label: 'Caption',
      placeholder: 'Optional (250 characters max)',
      inputProps: { maxlength: 250 },
    },
    { name: 'iCategoryId', label: 'Category', options: categories },
  ],
  api: 'goal/postUpdate',
  sendOptions: { replyNeeds: 'nothing', failText: 'Cannot edit post.' },
}))
