import { expect, it } from 'vitest'
import { layOutChart, formatIncrease } from './chart'

const point = (text: string) => {
  const [date, value] = text.split(' ')
  return { date, value: Number(value) }
}
const points = (text: string) => text.split(', ').filter(Boolean).map(point)

it.each([
  // Columns: baseline, progress, where both are drawn, labels of the months
  ['2024-01-01 0, 2024-01-31 1', '2024-01-16 0.25', '0:100 100:0', '50:75', '01/24'],
  ['2024-01-02 0.5, 2024-01-12 0.5', '', '0:50 100:50', '', ''],
  ['2024-01-02 0, 2024-01-12 1', '2024-01-01 0, 2024-01-22 1.2', '0:100 100:0', '-10:100 200:-20', ''],
  ['2024-01-01 0, 2024-05-01 1', '', '0:100 100:0', '', '01/24 02/24 03/24 04/24 05/24'],
  ['2024-01-01 0, 2024-06-01 1', '', '0:100 100:0', '', '01/24 04/24 06/24'],
  ['2023-11-30 0, 2024-06-30 1', '', '0:100 100:0', '', '12/23 03/24 06/24'],
])('draws the baseline %s with the progress %s', (aBaseLine, aData, baseline, progress, months) => {
  const chart = layOutChart({ aBaseLine: points(aBaseLine), aData: points(aData) })!
  const show = (places: { x: number; y: number }[]) =>
    places.map(({ x, y }) => `${Math.round(x)}:${Math.round(y)}`).join(' ')
  expect(show(chart.baseline)).toBe(baseline)
  expect(show(chart.progress)).toBe(progress)
  expect(chart.months.map(({ label }) => label).join(' ')).toBe(months)
})

it.each([[[]], [false], [points('2024-01-01 0')], [points('2024-01-01 0, 2024-01-01 1')], [points('soon 0, later 1')]])(
  'draws no chart for the baseline %j',
  aBaseLine => expect(layOutChart({ aBaseLine, aData: points('2024-01-01 0.5') })).toBeUndefined(),
)

it.each([
  [0.25, '+ (25 %)'],
  [0.07, '+ (7 %)'],
  [0.1234, '+ (12.3 %)'],
  [0, '0%'],
  [-0.2, ''],
  [null, ''],
])('shows a change of %s as "%s"', (compare, text) => expect(formatIncrease(compare)).toBe(text))
