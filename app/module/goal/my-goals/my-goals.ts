import { ListController } from '@/global/base/list/list-controller'
import { openModal } from '@/global/dialog/overlay'
import { disableMenuSwipe } from '@/global/navigation/menu'
import type { Reply } from '@/global/request/reply'
import { useDraft } from '@/global/visit/draft'
import { Goal } from '../model/goal'
import { getNewGoalAddress } from '../model/new-goal-address'

/** The list of the member's goals, with a sheet that creates a new goal from only a title. */
export class MyGoals extends ListController<Goal> {
  /** The site expects a category as well, although it's always empty here. */
  newGoal = useDraft('new goal', { sTitle: '', iPersonalCategoryId: '' })

  constructor(api: string) {
    const query = { iLimit: 20, sSearch: '' }
    super({ apiService: api, itemModel: Goal, query })
    disableMenuSwipe()
  }

  async openAddSheet(): Promise<void> {
    await openModal(() => import('./add-goal-sheet.vue'), { vm: this }, 'sheet')
  }

  /** Creates `newGoal` and opens it. Returns true once the site has saved the goal. */
  saveNewGoal(): Promise<boolean> {
    const onSuccess = (reply: Reply) => {
      void this.reloadIfOutdated()
      // Opens the new goal, unless the member has already begun to write the next one.
      if (this.newGoal.isEmpty) this.goToPage(getNewGoalAddress(reply))
    }
    return this.newGoal.send(goal => this.send('goal/addGoal', goal, { evenIfPending: true, onSuccess }))
  }
}
