import type { Field } from '@/global/base/form/form-settings'
import { isSet, readList, readText } from '@/global/request/values'
import type { Sentence } from '@/global/language/language'
import { plainText, unescapeHTML } from '@/global/text/markup'

/** The fields of the search panel. Price and location are included only if the site sends names for these fields. */
export function getFilterFields({ category_options, custom_fields }: any): Field[] {
  const { price_field, location_field } = custom_fields || {}
  const minName = readText(price_field?.min)
  const maxName = readText(price_field?.max)
  const locationName = readText(location_field)
  const hasPrice = minName && maxName
  return [
    {
      name: 'iCategory',
      label: 'Category',
      options: [[0, 'All Categories'], ...readList(category_options)],
      half: true,
    },
    {
      name: 'sOrderBy',
      label: 'Browse By',
      options: [
        ['most_recent', 'Most Recent'],
        ['most_viewed', 'Most Viewed'],
      ],
      half: true,
    },
    { name: minName, label: 'Price', placeholder: 'Min', kind: 'amount', show: hasPrice, half: true },
    { name: maxName, label: 'Max', kind: 'amount', show: hasPrice, half: true, labelInside: true },
    { name: locationName, label: 'Location', placeholder: 'Location', show: locationName },
  ]
}

const standardFields = [
  { key: 'price', label: 'Price', initial: 0, kind: 'amount', required: "Price is required and can't be empty" },
  { key: 'location', label: 'Location', required: "Location is required and can't be empty" },
] as const

/** The fields for price and location in a listing's form. Their names, labels and values come from the site. */
export const getSiteFields = ({ custom_fields }: any): (Field & { value?: unknown })[] =>
  standardFields.flatMap(({ key, label, required, ...settings }) => {
    const siteField = custom_fields?.[key]
    const name = readText(siteField?.alias_field)
    if (!name) return []
    const shownLabel: Sentence = siteField.label ? ['%s', plainText(siteField.label)] : label
    const { value } = siteField
    return {
      name,
      label: shownLabel,
      placeholder: shownLabel,
      required: isSet(siteField.required) ? required : undefined,
      value: typeof value === 'string' ? unescapeHTML(value) : value,
      ...settings,
    }
  })
