import { ListController } from '@/global/base/ListController'
import { afresh } from '@/global/base/toggle'
import { sendDraft, shareDraft } from '../parts/quick-draft'
import { Habit } from './habit'
import { loadHabits } from './load-habits'

/** The member's own habits. */
export class HabitsCtrl extends ListController<Habit> {
  /** The habit that is being written. */
  form = shareDraft('new habit', { title: '' })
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
    const { form } = this
    const options = { ...afresh, ...sendDraft(this, form, ['title']) }
    const reply = await this.send('goal/habitAdd', { title: form.title }, options)
    if (!reply) return false
    if (reply.data) this.addNew([reply.data])
    else void this.refresh()
    return true
  }
}
