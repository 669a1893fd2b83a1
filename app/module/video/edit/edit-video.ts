import { readInteger, readText } from '@/global/request/values'
import { unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { getVideoFields } from './video-fields'

const fields = 'id,title,desc,category,canEdit,viewOptions,commentOptions,categoryOptions,auth,model,tags'

/** The form that edits a video's title, description and so on. The video itself can't be replaced. */
export default formScreen(({ iVideoId }) => ({
  title: 'Edit Video',
  load: { api: 'video/detail', method: 'get', data: { iVideoId, fields } },
  fill: video => ({
    title: unescapeHTML(video.sTitle),
    description: readText(video.sDescription),
    category_id: readInteger(video.iCategoryId),
    iVideoId: video.iVideoId,
    auth_view: video.auth?.view,
    auth_comment: video.auth?.comment,
    tags: unescapeHTML(video.sTags),
  }),
  fields: (_data, choices) => getVideoFields(choices),
  api: 'video/edit',
}))
