import { ListController } from '@/global/base/list/list-controller'
import { changeByGet } from '@/global/request/send'
import { sendDraft, shareDraft } from '@/module/goal/quick-add/quick-draft'
import { Habit } from './habit'
import { loadHabits } from './load-habits'

/** The member's own habits. */
export class Habits extends ListController<Habit> {
  /** The habit that is being written. */
  form = shareDraft('new habit', { title: '' })
  /** A note to a day. */
  note = shareDraft('new note', { title: '' })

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
    const { form } = this
    const options = { ...changeByGet, ...sendDraft(form, ['title']) }
    const reply = await this.send('goal/habitAdd', { title: form.title }, options)
    if (!reply) return false
    this.addMade(reply.data, 'id', 'title')
    return true
  }
}
