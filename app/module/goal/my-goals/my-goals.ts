import { ListController } from '@/global/base/list/list-controller'
import { openModal } from '@/global/dialog/overlay'
import { lockMenus } from '@/global/navigation/menu'
import { Goal } from '../model/goal'
import { NewGoalCtrl } from '../quick-goal/new-goal'

/** All goals of the member, and the sheet for a new one. */
export class GoalMyGoalCtrl extends ListController<Goal> {
  private readonly newGoal = new NewGoalCtrl()

  constructor(api: string) {
    const getQueryData = () => ({ iPage: 1, iLimit: 20, sSearch: '' })
    super({ apiService: api, itemModel: Goal, getQueryData })
    lockMenus()
  }

  async addGoal(): Promise<void> {
    await openModal(() => import('../quick-goal/add-goal.vue'), { vm: this.newGoal }, 'sheet')
  }
}
