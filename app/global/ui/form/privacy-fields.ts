import { type Field, type Option, readOptions } from '@/global/base/form/form-settings'

export interface PrivacyChoices {
  viewOptions?: Option[]
  commentOptions?: Option[]
}

/**
 * Makes the fields with which the member chooses who can see an item, and who can comment on it. Where the server offers no
 * choice, the form sends the value `view` or `comment`.
 *
 *     fields: (_data, choices) => [{ name: 'title', … }, ...getPrivacyFields(choices)],
 */
export function getPrivacyFields({ viewOptions, commentOptions }: PrivacyChoices, view = 'everyone', comment = view) {
  const getFirstValue = (options: Option[] | undefined, fallback: string) => readOptions(options)[0]?.value ?? fallback
  return [
    {
      name: 'auth_view',
      label: 'Privacy',
      options: viewOptions,
      initial: getFirstValue(viewOptions, view),
      isPrivacy: true,
    },
    {
      name: 'auth_comment',
      label: 'Comment Privacy',
      options: commentOptions,
      initial: getFirstValue(commentOptions, comment),
      isPrivacy: true,
    },
  ] satisfies Field[]
}
