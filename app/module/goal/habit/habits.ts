import { ListController } from '@/global/base/ListController'
import { afresh } from '@/global/base/toggle'
import { $globalData } from '@/global/session/global-data'
import { Habit } from './habit'
import { loadHabits } from './load-habits'

/** The member's own habits. */
export class HabitsCtrl extends ListController<Habit> {
  /** The habit that is being written; it stays until the site has it, wherever the member goes. */
  form = $globalData.share('new habit', { title: '' })
  /** A note to a day; it stays when its box closes. */
  note = { title: '' }

  constructor() {
    super({
      apiService: 'goal/habitFetch',
      load: loadHabits,
      itemModel: Habit,
      getQueryData: () => ({ iPage: 1, iLimit: 20, sSearch: '' }),
      noMoreText: '',
    })
  }

  /** Answers whether the site has taken it. */
  async addHabit(): Promise<boolean> {
    const { title } = this.form
    // A slow answer leaves the next one alone, which may be half written by then.
    const keep = () => void (this.form.title === title && (this.form.title = ''))
    const reply = await this.send('goal/habitAdd', { title }, { ...afresh, keep })
    if (!reply) return false
    if (reply.data) this.addNew([reply.data])
    else void this.refresh()
    return true
  }
}
