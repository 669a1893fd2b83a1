import { moonOutline } from 'ionicons/icons'
import { t } from '@/global/language/language'
import { RitualCtrl } from './ritual'
import type { Ritual } from './settings'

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

  /** The site puts the answers that it has into the journal: those on their way must have come first. */
  async saveToJournal(): Promise<void> {
    if (this.isSavingJournal) return
    this.isSavingJournal = true
    this.leaveAll()
    const areTaken = (await Promise.all(this.written.sending)).every(Boolean)
    const keys = new Set(this.entries.map(({ key }) => key))
    if (areTaken && (await this.send('goal/saveToJournal', {}, { toast: t('Saved to your journal') })))
      this.entries = this.entries.filter(({ key }) => !keys.has(key))
    this.isSavingJournal = false
  }
}
