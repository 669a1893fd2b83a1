import { BaseController } from '@/global/base/base-controller'
import { ListController } from '@/global/base/list/list-controller'
import { Loader } from '@/global/base/load/loader'
import { type Id, isSameId, readInteger, readList, readText } from '@/global/request/values'
import { plainText } from '@/global/text/markup'
import type { StripTab } from '@/global/ui/page/tab-strip.vue'
import { Adoption } from './adoption'
import { Plan } from './plan'

const readTitle = (plan: Plan) => readText(plan.title).toLowerCase()

function compareTitles(a: Plan, b: Plan): number {
  if (readTitle(a) === readTitle(b)) return 0
  return readTitle(a) < readTitle(b) ? -1 : 1
}

/** How the tabs that show all plans sort them. Each of the other tabs shows the plans of one category. */
const orders: Record<string, (a: Plan, b: Plan) => number> = {
  all: compareTitles,
  popular: (a, b) => readInteger(b.iAdoptCount) - readInteger(a.iAdoptCount),
}

/**
 * Unlike other lists, this one isn't reloaded once its first page is there. Because the app sorts the plans, those in view
 * may come from any page, so a reload would need all pages. And nothing that the member does changes what the cards show.
 */
class PlanCatalogue extends ListController<Plan> {
  protected override async reload(dataVersion: number): Promise<boolean> {
    return this.isFirstLoad ? super.reload(dataVersion) : true
  }
}

/**
 * The screen "Goal Maps", which lists the plans that members can adopt as goals. `sType` is the kind of goal from the
 * address, "individual" or "group". Without it, the plans are those for "individual", and there is a tab "Popular".
 */
export class Plans extends BaseController {
  tab: Id = 'all'
  readonly list: ListController<Plan>
  readonly adoption: Adoption
  readonly categories: Loader<object[]> = new Loader(
    'goal/listPersonalCategory',
    {},
    // If the site refuses the categories, only their tabs are missing.
    { method: 'post', onRefusal: () => (this.categories.isReady = true) },
  )

  constructor(
    private readonly sType?: string,
    iTeamId?: Id,
  ) {
    super()
    const isPersonal = sType === undefined || sType === 'individual'
    this.adoption = new Adoption({ isAlwaysPersonal: isPersonal, iTeamId })
    this.list = new PlanCatalogue({
      itemModel: Plan,
      apiService: 'goal/goalTemplate',
      // An empty `sGoalType` stands for all plans.
      query: { iLimit: 10, iCategoryId: 0, sGoalType: isPersonal ? 'individual' : '' },
      compare: this.compareForTab,
    })
  }

  get tabs(): StripTab[] {
    return [
      { id: 'all', label: 'All' },
      ...(this.sType ? [] : [{ id: 'popular', label: 'Popular' } as const]),
      ...readList(this.categories.reply).map(({ iCategoryId, sTitle }): StripTab => ({
        id: iCategoryId,
        label: ['%s', plainText(sTitle)],
      })),
    ]
  }

  /** Shows a tab, and sorts the plans for it. */
  showTab(tab: Id): void {
    this.tab = tab
    this.list.items = [...this.list.items].sort(this.compareForTab)
  }

  private compareForTab(a: Plan, b: Plan): number {
    // On the tab of a category, plans stay in the order of the previous tab. Plans that load later go to the end.
    return orders[this.tab!]?.(a, b) ?? 0
  }

  isShown(plan: Plan): boolean {
    const showsAllPlans = this.tab! in orders
    return showsAllPlans || plan.getCategories('individual').some(id => isSameId(id, this.tab))
  }
}
