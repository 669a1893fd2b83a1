import { expect, it } from 'vitest'
import { readKnownAudiences, getAudienceFields } from './audience'

const nobody = { SPRI_GE: [], SPRI_FL: [], SPRI_NE: [], SPRI_GR: [], SPRI_FR: [] }

it.each([
  ['nobody chosen', [], nobody],
  [
    'two lists, and a friend with the id of one',
    ['friendlist 5', 'user 5', 'friendlist 7'],
    { SPRI_FL: [5, 7], SPRI_FR: [5] },
  ],
  ['one of each', ['general 1', 'network 2', 'group 3'], { SPRI_GE: [1], SPRI_NE: [2], SPRI_GR: [3] }],
  ['a kind that limits nothing', ['planet 3', 'constructor 4'], nobody],
])('sends %s', (_what, chosen, lists) => {
  const entries = chosen.map(entry => ({ type: entry.split(' ')[0], id: Number(entry.split(' ')[1]), label: entry }))
  expect(getAudienceFields(readKnownAudiences(entries))).toEqual({ ...nobody, ...lists })
})
