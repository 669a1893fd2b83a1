import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { itemOutdated } from '@/global/base/item/item-events'
import type { Reply } from '@/global/request/reply'
import { isSet } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import type { Resume, ResumeFields, Skill } from './resume'

/** The two lists in which members keep resumes of others: saved ones and favourites. */
export type Kept = 'save' | 'favourite'

/**
 * The field of a resume that is true while one of its skills is being endorsed. It isn't a field of the skill, because the
 * skills get new records when the resume is reloaded.
 */
const getBusyField = ({ iSkillId }: Skill) => `isEndorsing_${iSkillId}`

/** The actions in a resume's menu, and endorsing its skills. */
export class ResumeActions extends ItemController<Resume> {
  /** `onRemoved` runs after the resume was removed from one of the member's lists. */
  constructor(
    item: Resume,
    private readonly onRemoved: (list: Kept) => unknown = () => {},
  ) {
    super(item)
  }

  /** On the page of the member's own resume (`isOwnPage`), the menu leads to the resume as others see it. */
  override getActions(isOwnPage = false): ItemAction[] {
    const { item } = this
    if (item.isJustText()) return []
    return [
      isSet(item.bIsSaved)
        ? { text: 'Unsave Resume', api: 'vtresume/un_save', next: () => this.onRemoved('save'), show: item.bCanSave }
        : { text: 'Save Resume', api: 'vtresume/save', show: item.bCanSave },
      isSet(item.bIsFavourited)
        ? {
            text: 'Unfavourite Resume',
            api: 'vtresume/un_favourite',
            next: () => this.onRemoved('favourite'),
            show: item.bCanFavourite,
          }
        : { text: 'Favourite Resume', api: 'vtresume/favourite', show: item.bCanFavourite },
      isOwnPage
        ? { text: 'View Resume As Other Users', address: item.getUrl() }
        : { text: 'View Profile', address: toAddress('user', item.getUserId()), show: item.getUserId() },
    ]
  }

  /** Endorses a skill, or withdraws the endorsement. */
  async onEndorse(skill: Skill): Promise<void> {
    const whenDone = ({ aItem }: Reply) => {
      Object.assign(skill, aItem)
      // Reloads the resume, because the response may leave out fields that are empty now.
      itemOutdated.emit(this.item)
    }
    await this.send(
      isSet(skill.bIsEndorsed) ? 'vtresume/unendorse' : 'vtresume/endorse',
      { iResumeId: this.item.getId(), iSkillId: skill.iSkillId },
      { on: this.item, busy: getBusyField(skill), whenDone },
    )
  }
  isEndorsing(skill: Skill): boolean {
    return !!(this.item as ResumeFields)[getBusyField(skill)]
  }
}
