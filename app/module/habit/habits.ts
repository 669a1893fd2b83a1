import { ListController } from '@/global/base/list/list-controller'
import { changeByGet } from '@/global/request/send'
import { findDraft } from '@/global/visit/draft'
import { Habit } from './habit'
import { loadHabits } from './load-habits'

/** The member's own habits. */
export class Habits extends ListController<Habit> {
  /** The habit that is being written. */
  newHabit = findDraft('new habit', { title: '' })

  constructor() {
    super({
      apiService: 'goal/habitFetch',
      load: loadHabits,
      itemModel: Habit,
      query: { iLimit: 20, sSearch: '' },
    })
  }

  /** Answers whether the site has saved it. */
  async addHabit(): Promise<boolean> {
    const [data, options] = this.newHabit.request()
    const reply = await this.send('goal/habitAdd', data, { ...changeByGet, ...options })
    if (!reply) return false
    this.addMade(reply.data, 'id', 'title')
    return true
  }
}
