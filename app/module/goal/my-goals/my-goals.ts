import { ListController } from '@/global/base/list/list-controller'
import { openModal } from '@/global/dialog/overlay'
import { lockMenus } from '@/global/navigation/menu'
import { Goal } from '../model/goal'
import { NewGoal } from '../quick-goal/new-goal'

/** All goals of the member, and the sheet for a new one. */
export class MyGoals extends ListController<Goal> {
  private readonly newGoal = new NewGoal(this.renew)

  constructor(api: string) {
    const query = { iLimit: 20, sSearch: '' }
    super({ apiService: api, itemModel: Goal, query })
    lockMenus()
  }

  async addGoal(): Promise<void> {
    await openModal(() => import('../quick-goal/add-goal.vue'), { vm: this.newGoal }, 'sheet')
  }
}
