import { ItemController } from '@/global/base/item/item-controller'
import { ItemLoader } from '@/global/base/load/item-loader'
import { CommentThread } from '@/module/comment/comment-thread'
import { Task, threads } from './task'

/** The notes or the comments of a task. Both are comment threads: `iNote` says which of the `threads` is meant. */
export class TaskNotes extends ItemController<Task> {
  readonly noteText: 'Note' | 'Comment'
  readonly thread: CommentThread
  readonly loader: ItemLoader

  constructor(iGoalId: string, iMilestoneId: string, iNote: string) {
    super(Task.from({ id: iMilestoneId, iGoalId, iMilestoneId }))
    const isNote = iNote === String(threads.notes)
    this.noteText = isNote ? 'Note' : 'Comment'
    this.thread = new CommentThread(this.item, { iNote: isNote ? threads.notes : threads.comments })
    this.loader = new ItemLoader(this.item, 'goal/milestoneItem', { idName: 'iMilestoneId', data: { iGoalId } })
  }
}
