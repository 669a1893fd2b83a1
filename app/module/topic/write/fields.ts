import type { Field, FormSettings } from '@/global/base/form/form-settings'
import type { TopicBoard } from '../board'

export const contentField = {
  name: 'sBody',
  label: 'Content',
  placeholder: 'Content',
  kind: 'markup',
  required: 'Content cannot be empty',
  inputProps: { rows: 6 },
} satisfies Field

export const getWatchField = ({ forms }: TopicBoard) =>
  ({
    name: 'iWatch',
    label: 'Send me notifications when other members reply to this topic.',
    kind: 'tick',
    inputProps: forms.ticks,
  }) satisfies Field

export const getPhotoField = ({ forms }: TopicBoard, show = true) =>
  ({ name: 'photoPath', label: 'Attach a Photo', kind: 'picture', show: forms.hasPhoto && show }) satisfies Field

/** For a form with `getPhotoField`: sends the photo as a file, and not as a field. */
export const withPhoto = {
  file: 'photoPath',
  body: ({ photoPath: _file, ...data }) => data,
} satisfies Partial<FormSettings<'photoPath'>>
