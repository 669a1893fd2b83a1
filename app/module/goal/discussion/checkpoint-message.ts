import { unixFormat } from '@/global/text/dates'
import type { Message } from '@/global/ui/thread/message'
import { Thread } from '@/global/ui/thread/thread'
import { Post } from '@/module/activity/post/post'

/** A message in a checkpoint, the thread in which a team answers check-in questions. The site sends it as a feed post. */
class CheckpointMessage extends Post implements Message {
  declare isMine?: boolean

  getBody(): string {
    return this.getContent()
  }
  getTime(): string {
    return unixFormat(this.iTimeStamp)
  }
}

/** Creates the thread in which a team answers a series of check-in questions. `iId` is the id of that series. */
export function createCheckpointThread(iTeamId: string, iId: string, sSubject: string): Thread<CheckpointMessage> {
  return new Thread({
    itemModel: CheckpointMessage,
    ownFlag: 'isOwner',
    page: {
      api: 'goal/checkpointTeamDetailFetch',
      data: { iLimit: 10, iTeamId, seriesId: iId, sAction: 'more', iMaxId: 0 },
    },
    // The site expects the id of the series under two names.
    post: { api: 'goal/postCheckpoint', data: { iId, sSubject, sub_object_id: iId, sub_object_type: 'goal_series' } },
  })
}
