import { isEmpty } from '@/global/text/validator'
import { openForm } from '../form/open-form'
import type { Model } from './model'
import { readInteger } from '@/global/request/values'

export const openReportForm = (item: Model): Promise<void> =>
  openForm({
    heading: 'Report',
    button: 'Report',
    api: 'report/add',
    data: { sCategory: 'spam', sDescription: '', ...item.getReference() },
    fields: [
      {
        name: 'sCategory',
        label: 'Type',
        required: 'Report type can not be empty',
        options: [
          ['spam', 'Spam'],
          ['abuse', 'Abuse'],
          ['inappropriate', 'Inappropriate Content'],
          ['licensed', 'Licensed Material'],
          ['other', 'Other'],
        ],
      },
      {
        name: 'sDescription',
        label: 'Description',
        kind: 'long',
        labelInside: true,
        validate: text => isEmpty(text) && 'Description can not be empty',
      },
    ],
  })

export const openWallShareForm = (item: Model): Promise<void> =>
  openForm(
    {
      heading: 'Share on your wall',
      button: 'Share',
      api: 'feed/share',
      data: { ...item.getReference(), sContent: '' },
      fields: [{ name: 'sContent', label: 'Write something', kind: 'long', labelInside: true }],
      onSuccess: reply => {
        // The server confirms with a message that it has shared the item.
        if (reply.message) item.iTotalShare = readInteger(item.iTotalShare) + 1
      },
    },
    'Close',
  )
