import { ItemController } from '@/global/base/ItemController'
import { CommentThread } from '@/module/comment/comment-thread'
import { Milestone } from '../model/milestone'

/** The notes or the comments of a task: two threads of the same kind, told apart by `iNote`. */
export class GoalMilestoneNoteCtrl extends ItemController<Milestone> {
  readonly noteText: 'Note' | 'Comment'
  readonly thread: CommentThread
  dataReady = false

  constructor(iGoalId: string, iMilestoneId: string, iNote: string) {
    super(Milestone.from({ iGoalId, iMilestoneId }))
    const isNote = iNote === '1'
    this.noteText = isNote ? 'Note' : 'Comment'
    this.thread = new CommentThread(this.item, { iNote: isNote ? 1 : 0 })
    void this.loadInit({ iGoalId, iMilestoneId })
  }

  async loadInit(data: object): Promise<void> {
    const reply = await this.send('goal/milestoneItem', data, { method: 'get' })
    if (reply) {
      this.item.merge(reply)
      this.dataReady = true
    } else this.goBack()
  }
}
