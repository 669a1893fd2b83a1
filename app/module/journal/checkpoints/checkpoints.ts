import { moonOutline } from 'ionicons/icons'
import { t } from '@/global/language/language'
import { $modal } from '@/global/dialog/modal'
import { $http2, headers } from '@/global/request/http2'
import { Cancelled } from '@/global/request/reply'
import { type RitualEntry, RitualController } from '../rituals/ritual-frame'
import type { Ritual } from '../rituals/ritual'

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

const getName = (entry: RitualEntry) => String(entry.getId() ?? `new ${entry.key}`)

export class Checkpoints extends RitualController {
  isSavingJournal = false

  constructor() {
    super(checkPoint)
  }

  /**
   * The site copies the answers that it has into the journal, so this waits for those that are still being sent. It's
   * sent even if the member has left the screen by then, but not once somebody else has signed in.
   */
  async saveToJournal(): Promise<void> {
    this.leaveAll()
    const { token } = headers
    let saved: unknown[] = []
    const via = async () => {
      const areTaken = (await Promise.all(this.written.sending)).every(Boolean)
      if (!areTaken || token !== headers.token) throw new Cancelled()
      saved = this.entries.map(getName)
      if (this.loader.isReady && !saved.length) {
        void $modal.alert(t('Answer a question first.'))
        throw new Cancelled()
      }
      return $http2.post(SAVE_JOURNAL, {}, { needs: false })
    }
    // These entries are shared with later visits, so they also leave a screen that was opened again meanwhile.
    const whenDone = () => void (this.entries = this.entries.filter(entry => !saved.includes(getName(entry))))
    await this.send(SAVE_JOURNAL, {}, { busy: 'isSavingJournal', via, whenDone, toast: 'Saved to your journal' })
  }
}
