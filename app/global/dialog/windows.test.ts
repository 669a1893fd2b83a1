import { modalController } from '@ionic/vue'
import { expect, it, vi } from 'vitest'
import { BaseController } from '@/global/base/base-controller'
import { Model } from '@/global/base/item/model'
import { visits } from '@/global/visit/while-open'
import { openModal } from './overlay'
import { closeOverlays } from './show-overlay'
import { addWindow } from './windows'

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
const editSinging = { fields: ['sTitle'], data: { id: 1 } }

it.each([
  ['items', { habit: sing }, { habit: dance }],
  ['controllers of items', { vm: new HabitRow(sing) }, { vm: new HabitRow(dance) }],
  ['days of one item', { habit: sing, day: { day: 1 } }, { habit: sing, day: { day: 2 } }],
  ['choices', { chosen: [sing] }, { chosen: [sing, dance] }],
  ['forms', { settings: editSinging }, { settings: { fields: [], data: { id: 2 } } }],
])('keeps what was entered apart for different %s', (_what, one, other) => {
  const getName = (props: object) => Object.assign(addWindow(props), { component: { name: 'edit' } }).getName()
  const name = getName(one)
  expect(getName(other)).not.toBe(name)
  // The item may be reloaded while the window is open, and the next version of the app may have another form.
  sing.merge({ sTitle: `Sing ${Math.random()}` })
  editSinging.fields.push('sNote')
  expect(getName(one)).toBe(name)
})

it.each([
  ['opens again when the member comes back', 'page', [[2, 1], [1]], 2],
  ['stays closed after a link to another tab of the page under it', 'page', [[1]], 1],
  ['stays closed if its screen no longer exists', 'page', [[2], [1]], 1],
  ['stays closed if it was a sheet', 'sheet', [[2, 1], [1]], 1],
] as const)('%s', async (_what, kind, ways, openings) => {
  const create = vi.spyOn(modalController, 'create').mockImplementation(async () => {
    const modal = document.createElement('div')
    const never = () => new Promise(() => {})
    return Object.assign(modal, { present: never, dismiss: never, onWillDismiss: never, onDidDismiss: never }) as never
  })
  visits.value = [1]
  const closed = vi.fn()
  void openModal(
    async () => ({
      default: class {
        $props = {}
      },
    }),
    {},
    kind,
  ).then(closed)
  for (const existingVisits of ways) {
    await new Promise(done => setTimeout(done))
    visits.value = [...existingVisits]
    closeOverlays()
  }
  await new Promise(done => setTimeout(done))
  expect(create).toHaveBeenCalledTimes(openings)
  expect(closed).toHaveBeenCalledTimes(openings === 1 ? 1 : 0)
  create.mockRestore()
})
