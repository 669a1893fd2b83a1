import { type ItemAction, ItemController } from '@/global/base/item/item-controller'
import { isSet } from '@/global/request/values'
import { toAddress } from '@/global/navigation/address'
import type { Resume, ResumeFields, Skill } from './resume'

/** The lists in which members can keep resumes of others, by the site's names. */
export type KeptList = 'save' | 'favourite'

/**
 * The field of a resume that is true while one of its skills is being endorsed. It isn't a field of the skill, because
 * the skills get new records when the resume is reloaded.
 */
const getBusyField = ({ iSkillId }: Skill) => `isEndorsing_${iSkillId}`

/** The actions in a resume's menu, and endorsing its skills. */
export class ResumeActions extends ItemController<Resume> {
  /** `onRemoved` runs after the resume was removed from one of the member's lists. */
  constructor(
    item: Resume,
    private readonly onRemoved: (list: KeptList) => unknown = () => {},
  ) {
    super(item)
  }

  /** On the page of the member's own resume (`isOwnPage`), the menu leads to the resume as others see it. */
  override getActions(isOwnPage = false): ItemAction[] {
    const { item } = this
    if (item.isAnonymousViewer()) return []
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
    await this.changeItem({
      api: isSet(skill.bIsEndorsed) ? 'vtresume/unendorse' : 'vtresume/endorse',
      data: { iSkillId: skill.iSkillId },
      busyField: getBusyField(skill),
      onSuccess: ({ aItem }) => void Object.assign(skill, aItem),
    })
  }
  isEndorsing(skill: Skill): boolean {
    return !!(this.item as ResumeFields)[getBusyField(skill)]
  }
}
