import dayjs from 'dayjs'
import { expect, it, onTestFinished } from 'vitest'
import { normalizeDecimal, localizeDecimalPoint } from './numbers'

it.each([
  ['12,50', '12.50'],
  ['12.5', '12.5'],
  ['1.250,5', '1250.5'],
  ['1,250.500', '1250.500'],
  ['1,250', '1250'],
  ['1.250.000', '1250000'],
  ["1'250", '1250'],
  ['1 250,00', '1250.00'],
  ['0,125', '0.125'],
  ['1250.125', '1250.125'],
  [',5', '0.5'],
  ['-,5', '-0.5'],
  ['12,', '12'],
  ['0', '0'],
  ['€ 20', '20'],
  ['1.250,50 €', '1250.50'],
  ['1.250,- €', '1250'],
  ['20,–', '20'],
  ['١٬٢٥٠٫٥', '1250.5'],
  ['۱۲', '12'],
  ['1.2.3', ''],
  ['-', ''],
  ['10 to 20', ''],
  ['', ''],
])('reads "%s" as "%s"', (text, number) => expect(normalizeDecimal(text)).toBe(number))

it('writes numbers in the format of the app’s language, and leaves other texts as they are', () => {
  onTestFinished(() => void dayjs.locale('en'))
  expect(localizeDecimalPoint(12.5)).toBe('12.5')
  dayjs.locale('de', { name: 'de' })
  expect([12.5, '12.50', 'ca. 5', null].map(localizeDecimalPoint)).toEqual(['12,5', '12,50', 'ca. 5', ''])
})
