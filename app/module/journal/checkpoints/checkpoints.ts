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
  requests: {
    loadGroups: 'goal/getPersonalCheckpointQuestion',
    load: 'goal/getPersonalcheckpoints',
    save: 'goal/saveCheckpoint',
    remove: 'goal/deletePersonalCheckpoint',
  },
  fields: {
    id: 'personalcheckpoint_id',
    groupId: 'personalcheckpointquestion_id',
    sentGroupId: 'question_id',
  },
  savesOnLeaving: true,
}

/** The controller of "Check Point": members answer questions every week, and can save the answers to their journal. */
export class Checkpoints extends RitualController {
  constructor() {
    super(checkPoint)
  }

  /** Waits until the site has saved the new answers. Throws if one isn't saved, which an alert has already said. */
  private async ensureAnswersSaved(): Promise<void> {
    const { sending } = this
    // Each answer leaves `sending` by itself once the site has replied. Answers that are sent in the meantime are
    // awaited, too, because the site copies them to the journal as well.
    while (sending.size) {
      const areSaved = await Promise.all(sending)
      if (!areSaved.every(Boolean)) throw new Cancelled()
    }
    // An answer of the previous visit may still be on its way. This waits for it, too, and then shows it.
    await this.loader.reloadIfOutdated()
  }

  /** Moves all answers from this screen to the journal. Nothing is moved if a new answer can't be saved first. */
  async saveToJournal(): Promise<void> {
    this.sendAllDrafts()
    let moved: RitualEntry[] = []
    const prepare = async () => {
      await this.ensureAnswersSaved()
      moved = [...this.entries]
      // If loading has failed, the site may still have answers that aren't on this screen.
      const hasNoAnswers = this.loader.isReady && !moved.length
      if (hasNoAnswers) throw new Refusal(t('Answer a question first.'))
      // The request needs no data, because the site has all answers.
      return {}
    }
    const onSuccess = () => {
      this.entries = this.entries.filter(entry => !moved.includes(entry))
    }
    const options = { replyNeeds: 'nothing', onSuccess, toast: 'Saved to your journal' } as const
    await this.send('goal/saveToJournal', prepare, options)
  }
}
