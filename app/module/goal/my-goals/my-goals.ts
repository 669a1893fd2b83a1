import { ListController } from '@/global/base/list/list-controller'
import { openModal } from '@/global/dialog/overlay'
import { disableMenuSwipe } from '@/global/navigation/menu'
import type { Reply } from '@/global/request/reply'
import { useDraft } from '@/global/visit/draft'
import { Goal } from '../model/goal'
import { toNewGoal } from '../model/new-goal-address'

/** All goals of the member, and the quick way to a new one: a title is enough. */
export class MyGoals extends ListController<Goal> {
  /** The goal that is being written. */
  newGoal = useDraft('new goal', { sTitle: '', iPersonalCategoryId: '' })

  constructor(api: string) {
    const query = { iLimit: 20, sSearch: '' }
    super({ apiService: api, itemModel: Goal, query })
    disableMenuSwipe()
  }

  async openBox(): Promise<void> {
    await openModal(() => import('./add-goal.vue'), { vm: this }, 'sheet')
  }

  /** Leads to the new goal. */
  addGoal(): Promise<boolean> {
    const whenDone = (reply: Reply) => {
      void this.renew()
      // The member may be writing the next one already.
      if (this.newGoal.isEmpty) this.goToPage(toNewGoal(reply))
    }
    return this.newGoal.send(goal => this.send('goal/addGoal', goal, { anew: true, whenDone }))
  }
}
