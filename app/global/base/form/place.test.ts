import { expect, it } from 'vitest'
import { readPlace, toPlaceFields } from './place'

it.each<[Parameters<typeof readPlace>, object]>([
  [['Quay &amp; sea', 0, '-0.5'], { sLocationAddress: 'Quay & sea', sLat: 0, sLong: -0.5 }],
  [['Quay', '', null], { sLocationAddress: 'Quay', sLat: undefined, sLong: undefined }],
  [['0', 0, 0], {}],
  [[null, 41.1, -8.6], {}],
])('reads the place %o, and sends it as %o', (stored, sent) => {
  expect(toPlaceFields(readPlace(...stored))).toEqual(sent)
})
