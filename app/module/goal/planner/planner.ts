import { ListController } from '@/global/base/list/list-controller'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { whileOpen } from '@/global/visit/while-open'
import { device, getNow } from '@/global/device/state'
import { $globalData } from '@/global/session/global-data'
import type { HabitStatus } from '@/module/habit/habit'
import type { Goal } from '../model/goal'
import { useDraft } from '@/global/visit/draft'
import { PlannerItem } from './planner-item'

export const getDate = () => getNow().toDateString()

interface Completed {
  item: PlannerItem
  /** The whole list as it was, so that the item finds its place again. */
  items: PlannerItem[]
  status?: HabitStatus
  /** The bar that offers to take it back has gone. A small button stays. */
  isOld?: boolean
}

const apiService = 'goal/topGoalFetch'
const query = { iLimit: 10, sSearch: '' }

/** Where the first rows are until the planner takes them. */
const EARLY = 'early planner'

function takeEarly() {
  const rows = $globalData.get<Promise<unknown>>(EARLY)
  $globalData.set(EARLY, undefined)
  return rows
}

/** Asks for the first rows while the app is still being drawn. `isDrawn`: its first screen is there. */
export function preloadPlanner(isDrawn: Promise<void>): void {
  const rows = $http2.post(apiService, { ...query, iPage: 1 }, { kind: 'load' })
  // The planner tells it.
  rows.catch(() => {})
  $globalData.set(EARLY, rows)
  // That may be another one, such as that of a push. When the planner follows, these rows are old.
  const forget = () => setTimeout(takeEarly)
  isDrawn.then(forget, forget)
}

/** The member's week: to-dos, tasks of goals and habits in one list. */
export class Planner extends ListController<PlannerItem> {
  /** What was completed last, as long as it can be taken back. */
  completed?: Completed
  /** The to-do that is being written. */
  newTodo = useDraft('new to-do', { title: '' })

  private readOn = getDate()

  constructor() {
    super({
      apiService,
      method: 'post',
      load: takeEarly,
      itemModel: PlannerItem,
      query,
    })
    whileOpen(() => this.dropUndo)
  }

  /** What the site lists anew is to be done again, as a habit is on the next day. */
  override async refresh(): Promise<void> {
    const { firstQuery } = this
    const date = getDate()
    await super.refresh()
    if (this.firstQuery !== firstQuery) this.readOn = date
  }

  refreshOnNewDay(): void {
    if (!device.isOnline || device.isInBackground || this.readOn === getDate()) return
    // For the site, taking back a habit is about today, and what was done yesterday would stay.
    if (this.completed?.item.getType() === 'habit') this.dropUndo()
    void this.refresh()
  }

  /** Answers whether the site has saved it. */
  addTodo(): Promise<boolean> {
    const whenDone = (reply: Reply) => this.addCreated(reply, 'iId', 'sType', 'sTitle')
    return this.newTodo.send(todo => this.send('goal/todoSave', todo, { anew: true, whenDone }))
  }

  /** Answers nothing if the site hasn't saved it. */
  async complete(item: PlannerItem, status?: HabitStatus): Promise<Completed | undefined> {
    // The list may be read again as soon as the site has answered, and then no longer has it.
    const items = [...this.items] as PlannerItem[]
    const [api, data, options] = item.getKind()!.complete(item.iId, status)
    const reply = await this.send(api, data, { ...options, on: item, toast: false })
    if (reply?.iCompletionShow === '100%') void this.celebrate(item)
    return reply && { item, items, status }
  }

  /** That was the last task of its goal. */
  private async celebrate({ iGoalId }: PlannerItem): Promise<void> {
    const goal = await this.send<Goal>('goal/goalItem', { iGoalId }, { method: 'get', quiet: true, toast: false })
    if (!goal) return
    const { congratulate } = await import('../detail/congratulate')
    await congratulate(this, goal)
  }

  /** Takes what is completed off the list; it can be taken back. */
  takeOff(completed: Completed): void {
    const { item } = completed
    this.remove(item.iId, item.getType())
    if (!this.closed) this.completed = completed
  }

  async undo(): Promise<void> {
    const completed = this.completed
    this.completed = undefined
    if (!completed) return
    const { item, items } = completed
    const [api, data, options] = item.getKind()!.undo(item.iId)
    // For another try, unless something else was completed meanwhile.
    const undo = () => void (this.closed || (this.completed ??= completed))
    if (!(await this.send(api, data, { ...options, on: item, toast: false, undo })) || this.find(item)) return
    this.removed.delete(item.cacheKey())
    this.reinsert(item, items)
    // Else it would pass for the last row of its page, and those behind it for gone.
    this.markAllStale()
  }

  dropUndo(): void {
    this.completed = undefined
  }

  async deleteTodo(item: PlannerItem): Promise<void> {
    const ask = 'Are you sure you want to delete this item?'
    const reply = await this.send('goal/todoDelete', { item_id: item.iId }, { ask, on: item })
    if (reply) this.remove(item.iId, item.getType())
  }
}
