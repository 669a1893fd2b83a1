import { moonOutline } from 'ionicons/icons'
import { t } from '@/global/language/language'
import { $http2, headers } from '@/global/request/http2'
import { Cancelled } from '@/global/request/reply'
import { RitualCtrl } from './ritual'
import type { Ritual } from './settings'

const SAVE_JOURNAL = 'goal/saveToJournal'

const checkPoint: Ritual = {
  title: 'Check Point',
  help: {
    icon: moonOutline,
    title: 'Power Down your week!',
    text: 'Check Point is a weekly ritual that helps to put yourself in a relaxed and reflective state of mind',
  },
  groups: 'goal/getPersonalCheckpointQuestion',
  requests: {
    load: 'goal/getPersonalcheckpoints',
    save: 'goal/saveCheckpoint',
    remove: 'goal/deletePersonalCheckpoint',
  },
  fields: {
    id: 'personalcheckpoint_id',
    group: 'personalcheckpointquestion_id',
    sentGroup: 'question_id',
  },
  savesOnLeaving: true,
}

export class CheckpointsCtrl extends RitualCtrl {
  isSavingJournal = false

  constructor() {
    super(checkPoint)
  }

  /**
   * The site puts the answers that it has into the journal: those on their way must have come first. It goes out also when
   * the member has left meanwhile, but not in somebody else's session.
   */
  async saveToJournal(): Promise<void> {
    this.leaveAll()
    const { token } = headers
    let keys: number[] = []
    const via = async () => {
      const areTaken = (await Promise.all(this.written.sending)).every(Boolean)
      if (!areTaken || token !== headers.token) throw new Cancelled()
      keys = this.entries.map(({ key }) => key)
      return $http2.post(SAVE_JOURNAL, {})
    }
    const options = { busy: 'isSavingJournal', via, toast: t('Saved to your journal') }
    if (await this.send(SAVE_JOURNAL, {}, options)) this.entries = this.entries.filter(({ key }) => !keys.includes(key))
  }
}
