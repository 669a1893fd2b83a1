import { expect, it } from 'vitest'
import { layPage } from './lay-page'

it.each([
  ['nothing new', 'abc|def', 'abc', 'abcdef'],
  ['a new row, which pushes one on', 'abc|def', 'xab', 'xabcdef'],
  ['nothing but new rows', 'abc|def', 'xyz', 'xyzabcdef'],
  ['a row that has gone, with one from the next page', 'abc|def', 'acd', 'acdef'],
  ['the last row gone, with one from the next page', 'abc|def', 'abd', 'abdef'],
  ['the last row gone from a list that has no more', 'abc|', 'ab', 'ab'],
  ['all gone', 'abc|', '', ''],
  ['all gone, with those of the next page', 'c|de|ab', 'de', 'abde'],
  ['a row that has come to the top', 'abc|def', 'eab', 'eabcdf'],
  ['a later page', 'def|gh|abc', 'dxf', 'abcdxfgh'],
  ['rows that an earlier page has brought as well', '|ef|abcd', 'd', 'abcdef'],
  ['one more behind those', '||abcd', 'de', 'abcde'],
])('takes in %s', (_what, known, fresh, expected) => {
  const [before = '', after = '', first = ''] = known.split('|')
  expect(layPage([...first, ...before, ...after], [...before], [...fresh]).join('')).toBe(expected)
})
