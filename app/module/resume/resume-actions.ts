import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { itemOutdated } from '@/global/base/item/item-events'
import type { Reply } from '@/global/request/reply'
import { isSet } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import type { Resume, ResumeFields, Skill } from './resume'

/** The lists that a member keeps of resumes. */
export type Kept = 'save' | 'favourite'

/** The resume's field that is true meanwhile: a skill has another record once that is read again. */
const toBusy = ({ iSkillId }: Skill) => `isEndorsing_${iSkillId}`

/** What can be done with a resume. */
export class ResumeActions extends ItemController<Resume> {
  /** `takenOff` runs once the resume has left one of the member's lists. */
  constructor(
    item: Resume,
    private readonly takenOff: (list: Kept) => unknown = () => {},
  ) {
    super(item)
  }

  /** `isOwnPage`: the member's own page leads to the resume as others see it, not to the profile. */
  override getActions(isOwnPage = false): ItemAction[] {
    const { item } = this
    if (item.isJustText()) return []
    return [
      isSet(item.bIsSaved)
        ? { text: 'Unsave Resume', api: 'vtresume/un_save', next: () => this.takenOff('save'), show: item.bCanSave }
        : { text: 'Save Resume', api: 'vtresume/save', show: item.bCanSave },
      isSet(item.bIsFavourited)
        ? {
            text: 'Unfavourite Resume',
            api: 'vtresume/un_favourite',
            next: () => this.takenOff('favourite'),
            show: item.bCanFavourite,
          }
        : { text: 'Favourite Resume', api: 'vtresume/favourite', show: item.bCanFavourite },
      isOwnPage
        ? { text: 'View Resume As Other Users', address: item.getUrl() }
        : { text: 'View Profile', address: toAddress('user', item.getUserId()), show: item.getUserId() },
    ]
  }

  /** Vouches for a skill, or no longer. */
  async onEndorse(skill: Skill): Promise<void> {
    const whenDone = ({ aItem }: Reply) => {
      Object.assign(skill, aItem)
      // The answer may leave out what no longer holds.
      itemOutdated.emit(this.item)
    }
    await this.send(
      isSet(skill.bIsEndorsed) ? 'vtresume/unendorse' : 'vtresume/endorse',
      { iResumeId: this.item.getId(), iSkillId: skill.iSkillId },
      { on: this.item, busy: toBusy(skill), whenDone },
    )
  }
  isEndorsing(skill: Skill): boolean {
    return !!(this.item as ResumeFields)[toBusy(skill)]
  }
}
