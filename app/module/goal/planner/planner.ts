import { ListController } from '@/global/base/list/list-controller'
import { $http2 } from '@/global/request/http2'
import type { Reply } from '@/global/request/reply'
import { whileScreenOpen } from '@/global/visit/while-open'
import { device, getReactiveNow } from '@/global/device/state'
import type { HabitStatus } from '@/module/habit/habit'
import type { Goal } from '../model/goal'
import { useDraft } from '@/global/visit/draft'
import { PlannerItem } from './planner-item'

export const getToday = () => getReactiveNow().toDateString()

/** An item that the member has completed, with what is needed to reopen it. */
export interface Completed {
  item: PlannerItem
  /** All rows before the item was removed. `undoCompletion` puts the item back in its place among them. */
  rowsBefore: PlannerItem[]
  /** How a habit was marked. The text beside "Undo" depends on it. */
  status?: HabitStatus
  /** The bar with "Undo" has disappeared. From then on, a small button in the title bar offers to undo. */
  isBarGone?: boolean
}

const apiService = 'goal/topGoalFetch'
const query = { iLimit: 10, sSearch: '' }

/** The request for the first rows, until the planner takes them. */
let preloadedRows: Promise<unknown> | undefined

/** Returns the first rows if they were preloaded, but only once. After that, the list requests its rows itself. */
function takePreloadedRows() {
  const rows = preloadedRows
  preloadedRows = undefined
  return rows
}

/** Requests the first rows of the planner while the app starts. `whenDrawn` resolves once the first screen is there. */
export function preloadPlanner(whenDrawn: Promise<void>): void {
  const rows = $http2.post(apiService, { ...query, iPage: 1 }, { kind: 'load' })
  // An error is ignored here, because the planner shows it.
  rows.catch(() => {})
  preloadedRows = rows
  // If the planner is the first screen, it has taken the rows by then. If another screen opens first, for example from
  // a notification, the rows are dropped, because they would be outdated by the time the planner opens.
  const dropRows = () => setTimeout(() => (preloadedRows = undefined))
  whenDrawn.then(dropRows, dropRows)
}

/** The weekly planner: to-dos, tasks of goals and habits in one list. */
export class Planner extends ListController<PlannerItem> {
  /** The last item that was completed, as long as that can be undone. */
  completed?: Completed
  /** The item that was reopened last. The list scrolls to it. */
  reopened?: PlannerItem
  newTodo = useDraft('new to-do', { title: '' })

  /** The last day on which the list was loaded by itself. */
  private loadedOn = getToday()

  constructor() {
    super({
      apiService,
      method: 'post',
      load: takePreloadedRows,
      itemModel: PlannerItem,
      query,
    })
    // What this returns is called when the member leaves the planner.
    whileScreenOpen(() => this.dropUndo)
  }

  /** Reloads all rows. Otherwise the news feed below the list would move up, into the place of the missing ones. */
  protected override findLastNeeded(): number {
    return this.getListedRows().length - 1
  }

  /** Reloads the list in the background, so that the member sees no alert if the network isn't back yet. */
  refreshOnNewDay(): void {
    const today = getToday()
    if (!device.isOnline || device.isInBackground || this.loadedOn === today) return
    this.loadedOn = today
    // The site can only reopen a habit for today. So one that was completed yesterday can't be reopened any more.
    if (this.completed?.item.getType() === 'habit') this.dropUndo()
    void this.autoReload.reloadIfOld(true)
  }

  /** Sends `newTodo`. Returns true once the site has saved it. */
  saveNewTodo(): Promise<boolean> {
    // If the reply lacks one of these fields, the list is loaded again.
    const onSuccess = (reply: Reply) => this.addCreated(reply, 'iId', 'sType', 'sTitle')
    return this.newTodo.send(todo => this.send('goal/todoSave', todo, { evenIfPending: true, onSuccess }))
  }

  /** Completes an item on the site. It stays in the list until `removeWithUndo`. Returns undefined on failure. */
  async saveCompletion(item: PlannerItem, status?: HabitStatus): Promise<Completed | undefined> {
    // Copied now, because the list may be loaded again as soon as the site has answered, and then lacks the item.
    const rowsBefore = [...this.items] as PlannerItem[]
    const { api, data, options } = item.getKind()!.getCompletionRequest(item.iId, status)
    const reply = await this.send(api, data, { ...options, record: item, toast: false })
    if (!reply) return
    const isGoalComplete = reply.iCompletionShow === '100%'
    if (isGoalComplete) void this.congratulateOnGoal(item)
    return { item, rowsBefore, status }
  }

  /** Congratulates the member on completing the last task of a goal. */
  private async congratulateOnGoal({ iGoalId }: PlannerItem): Promise<void> {
    const goal = await this.send<Goal>('goal/goalItem', { iGoalId }, { method: 'get', quiet: true, toast: false })
    if (!goal) return
    const { congratulate } = await import('../detail/congratulate')
    await congratulate(this, goal)
  }

  /** Removes a completed item from the list, and offers to reopen it. */
  removeWithUndo(completed: Completed): void {
    const { item } = completed
    this.remove(item.iId, item.getType())
    if (!this.closed) this.completed = completed
  }

  /** Reopens the last completed item, and puts it back in its place. */
  async undoCompletion(): Promise<void> {
    const { completed } = this
    if (!completed) return
    this.completed = undefined
    const { item, rowsBefore } = completed
    const { api, data, options } = item.getKind()!.getReopeningRequest(item.iId)
    // If this fails, the member can try again, unless they have completed something else in the meantime.
    const offerAgain = () => {
      if (!this.closed && !this.completed) this.completed = completed
    }
    const reply = await this.send(api, data, { ...options, record: item, toast: false, undo: offerAgain })
    if (!reply) return
    this.reopened = item
    this.restore(item, rowsBefore)
  }

  dropUndo(): void {
    this.completed = undefined
  }

  /** Deletes a to-do after a question. */
  async deleteTodo(item: PlannerItem): Promise<void> {
    const ask = 'Are you sure you want to delete this item?'
    const reply = await this.send('goal/todoDelete', { item_id: item.iId }, { ask, record: item })
    if (reply) this.remove(item.iId, item.getType())
  }
}
