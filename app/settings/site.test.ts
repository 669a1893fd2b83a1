import { expect, it } from 'vitest'
import { Site } from './site'

it.each([
  [{}, ''],
  [{ iPage: 2, sSearch: 'a b&c' }, 'iPage=2&sSearch=a%20b%26c'],
  [{ a: { b: 1 }, ids: [4, 7] }, 'a[b]=1&ids[0]=4&ids[1]=7'],
  [{ aQuery: { aTags: ['ü'], bAll: true } }, 'aQuery[aTags][0]=%C3%BC&aQuery[bAll]=true'],
  [{ iPage: 1, aNone: {}, sView: null, sMissing: undefined, bAll: false }, 'iPage=1&&sView=null&bAll=false'],
])('%j is asked for as "%s"', (params, query) => {
  expect(Site.buildQueryString(params)).toBe(query)
  expect(Site.getApiUrl(() => 'core/allows', params)).toBe(`${Site.apiUrl}core/allows&${query}`)
})

it('ends an address with the path when nothing is passed', () => {
  expect(Site.getApiUrl('core/allows')).toBe(
    `${Site.siteUrl}?m=lite&name=api2&delay=0&module=vtmobile&request=core/allows`,
  )
})
