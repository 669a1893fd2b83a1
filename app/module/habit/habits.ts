import { ListController } from '@/global/base/list/list-controller'
import type { Reply } from '@/global/request/reply'
import { changeByGet } from '@/global/request/send'
import { useDraft } from '@/global/visit/draft'
import { Habit } from './habit'
import { loadHabits } from './load-habits'

/** The member's own habits. */
export class Habits extends ListController<Habit> {
  newHabit = useDraft('new habit', { title: '' })

  constructor() {
    super({
      load: loadHabits,
      itemModel: Habit,
      query: { iLimit: 20, sSearch: '' },
    })
  }

  /** Sends `newHabit`. Returns true once the site has saved it. */
  saveNewHabit(): Promise<boolean> {
    // If the response lacks the habit's id or title, this reloads the list.
    const onSuccess = ({ data }: Reply) => this.addCreated(data, 'id', 'title')
    return this.newHabit.send(habit =>
      this.send('goal/habitAdd', habit, { ...changeByGet, evenIfPending: true, onSuccess }),
    )
  }
}
