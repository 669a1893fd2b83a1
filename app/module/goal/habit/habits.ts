import { ListController } from '@/global/base/ListController'
import { afresh } from '@/global/base/toggle'
import { Habit } from './habit'
import { loadHabits } from './load-habits'

/** The member's own habits. */
export class HabitsCtrl extends ListController<Habit> {
  /** What is being written, a habit or a note to a day; it stays when its box closes. */
  form = { title: '' }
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
    const reply = await this.send('goal/habitAdd', { title }, afresh)
    if (!reply) return false
    // A slow answer leaves the next one alone, which may be half written by then.
    if (this.form.title === title) this.form.title = ''
    if (reply.data) this.addNew([reply.data])
    else void this.refresh()
    return true
  }
}
