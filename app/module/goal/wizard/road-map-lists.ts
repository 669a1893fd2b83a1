import { isEmpty } from '@/global/text/validator'

/**
 * The lists of short texts on the road map of a new team. `field` and `name` are their names in the request, and `tab`
 * is the part of the road map that shows them.
 */
export const roadMapLists = [
  {
    field: 'aCores',
    name: 'core',
    tab: 'Direction',
    label: 'Core Values',
    add: 'Add Core Value...',
    placeholder: 'Enter a core value here...',
    editPlaceholder: 'Enter a core value here...',
    save: 'Save Core Values',
  },
  {
    field: 'aStrengths',
    name: 'strength',
    tab: 'Direction',
    label: 'Strengths',
    add: 'Add Strength...',
    placeholder: 'Enter a strength here...',
    editPlaceholder: 'Enter a strength here...',
    save: 'Save Strengths',
  },
  {
    field: 'aWeaknesses',
    name: 'weakness',
    tab: 'Direction',
    label: 'Weaknesses',
    add: 'Add Weakness...',
    placeholder: 'Enter a weak value here...',
    editPlaceholder: 'Enter a weakness here...',
    save: 'Save Weaknesses',
  },
  {
    field: 'aMeasures',
    name: 'measure',
    tab: 'Destination',
    label: 'Measurable Results',
    add: 'Add Measurable Result...',
    placeholder: 'Enter a measurable result here...',
    editPlaceholder: 'Enter a measurable result here...',
    save: 'Save Measurable Results',
  },
] as const

export type RoadMapList = (typeof roadMapLists)[number]

/** Makes keys. */
let count = 0

/** An entry of a list on the road map. Its key stays the same when the entry is moved. */
export interface DraftEntry {
  key: number
  text: string
  /** The new text while the entry is being edited. */
  edited?: string
}
export const makeEntry = (text: string): DraftEntry => ({ key: ++count, text })

export type Entries = Record<RoadMapList['field'], DraftEntry[]>
export const makeEntries = (): Entries => ({ aCores: [], aStrengths: [], aWeaknesses: [], aMeasures: [] })

/** Saves what is still in an input: changes to entries, and in `boxes` the text of a new entry for each list. */
export function applyTypedTexts(entries: Entries, boxes: Partial<Record<keyof Entries, string>>): void {
  for (const { field } of roadMapLists) {
    for (const entry of entries[field]) {
      if (!isEmpty(entry.edited)) entry.text = entry.edited!
      entry.edited = undefined
    }
    const newText = boxes[field]
    if (!isEmpty(newText)) entries[field].push(makeEntry(newText!))
    boxes[field] = ''
  }
}

/** The entries as the site expects them, numbered in the order in which they are shown. */
export function toEntriesBody(entries: Entries): object {
  const toListBody = ({ field, name }: RoadMapList) =>
    Object.fromEntries(entries[field].map(({ text }, i) => [`${name}_${i + 1}`, { sTitle: text, iOrder: i + 1 }]))
  return Object.fromEntries(roadMapLists.map(list => [list.field, toListBody(list)]))
}
