import { expect, it, vi } from 'vitest'
import { BaseController } from '@/global/base/base-controller'
import { Model } from '@/global/base/item/model'
import { visits } from '@/global/visit/while-open'
import { keepWindowOpen, makeWindowState } from './windows'

class Habit extends Model {
  override sModelType = 'habit'
}
class HabitRow extends BaseController {
  constructor(readonly habit: Habit) {
    super()
  }
}

const sing = Habit.from({ id: 1 })
const dance = Habit.from({ id: 2 })

it.each([
  ['items', { habit: sing }, { habit: dance }],
  ['controllers of items', { vm: new HabitRow(sing) }, { vm: new HabitRow(dance) }],
  ['days of one item', { habit: sing, day: { day: 1 } }, { habit: sing, day: { day: 2 } }],
  ['choices', { chosen: [sing] }, { chosen: [sing, dance] }],
])('keeps what was entered apart for different %s', (_what, one, other) => {
  const getName = (props: object) =>
    Object.assign(makeWindowState(props, false), { component: { name: 'edit' } }).getName()
  const name = getName(one)
  expect(getName(other)).not.toBe(name)
  // The item may be reloaded while the window is open.
  sing.merge({ sTitle: `Sing ${Math.random()}` })
  expect(getName(one)).toBe(name)
})

it('does not open a window again after a link to another tab of the page under it', async () => {
  const open = vi.fn().mockResolvedValue('opened again')
  open.mockImplementationOnce(async () => void (visits.value = [...visits.value]))
  expect(await keepWindowOpen(makeWindowState({}, false), open)).toBeUndefined()
})
