import { isSet, readInteger } from '@/global/request/values'
import { $history } from '@/global/navigation/router'
import { unescapeHTML } from '@/global/text/markup'
import { formScreen } from '@/global/ui/form/form-screen'
import { Blog } from './blog'

function readFormValues(reply: any): object {
  const blog = Blog.from(reply)
  return {
    sTitle: unescapeHTML(blog.getTitle()),
    sBody: blog.getBody(),
    iCategoryId: readInteger(blog.iCategoryId),
    sAuthView: reply.auth?.view,
    sAuthComment: reply.auth?.comment,
    iDraft: Number(blog.isDraft()),
  }
}

export default formScreen(({ id }) => ({
  title: id ? 'Edit Blog Entry' : 'Write New Entry',
  load: id ? { api: 'blog/formedit', data: { iEntryId: id, fields: 'detail,auth' } } : { api: 'blog/formadd' },
  // With `iSearch`, searches find the new entry.
  data: id ? { iEntryId: id } : { iSearch: 1 },
  fill: id ? readFormValues : undefined,
  fields: (_data, { categoryOptions, viewOptions, commentOptions, bIsDraft }) => [
    {
      name: 'sTitle',
      label: 'Title',
      placeholder: 'Title',
      initial: '',
      required: "Title is required and can't be empty",
    },
    { name: 'iCategoryId', label: 'Category', placeholder: 'Category', options: categoryOptions },
    {
      name: 'iDraft',
      label: 'Status',
      options: [
        [0, 'Published'],
        [1, 'Saved As Draft'],
      ],
      // A published entry can't become a draft again.
      show: !id || isSet(bIsDraft),
    },
    { name: 'sAuthView', label: 'View Privacy', options: viewOptions, isPrivacy: true },
    { name: 'sAuthComment', label: 'Comment Privacy', options: commentOptions, isPrivacy: true },
    {
      name: 'sBody',
      label: 'Write Content',
      placeholder: 'Write Content',
      kind: 'markup',
      initial: '',
      inputProps: { rows: 12 },
      required: "Body is required and can't be empty",
    },
  ],
  api: id ? 'blog/edit' : 'blog/create',
  next: id ? () => $history.backTo('/app/blogs/my') : '#/app/blogs/my',
}))
