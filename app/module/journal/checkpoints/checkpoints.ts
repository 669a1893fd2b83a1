import { moonOutline } from 'ionicons/icons'
import { t } from '@/global/language/language'
import { Cancelled, Refusal } from '@/global/request/reply'
import { type RitualEntry, RitualController } from '../rituals/ritual-frame'
import type { Ritual } from '../rituals/ritual'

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
  constructor() {
    super(checkPoint)
  }

  /** The site copies the answers that it has into the journal, so this waits for those that are still being sent. */
  async saveToJournal(): Promise<void> {
    this.addAll()
    let saved: unknown[] = []
    const data = async () => {
      const areTaken = (await Promise.all(this.written.sending)).every(Boolean)
      if (!areTaken) throw new Cancelled()
      saved = this.entries.map(getName)
      if (this.loader.isReady && !saved.length) throw new Refusal(t('Answer a question first.'))
      return {}
    }
    // These entries are shared with later visits, so they also leave a screen that was opened again meanwhile.
    const whenDone = () => void (this.entries = this.entries.filter(entry => !saved.includes(getName(entry))))
    const options = { needs: false, whenDone, toast: 'Saved to your journal' } as const
    await this.send('goal/saveToJournal', data, options)
  }
}
