import { expect, it } from 'vitest'
import { toNetworkPage } from './network-page'

it.each([
  ['facebook', 'ingrid.runs', 'https://www.facebook.com/ingrid.runs'],
  ['facebook', 'profile.php?id=7', 'https://www.facebook.com/profile.php?id=7'],
  ['twitter', '@ingrid', 'https://twitter.com/ingrid'],
  ['instagram', 'instagram.com/ingrid', 'http://instagram.com/ingrid'],
  ['instagram', 'https://www.instagram.com/ingrid', 'https://www.instagram.com/ingrid'],
  ['twitter', 'javascript:alert(1)', 'https://twitter.com/javascript:alert(1)'],
] as const)('finds the page at %s of "%s"', (network, typed, page) => {
  expect(toNetworkPage(network, typed)).toBe(page)
})
