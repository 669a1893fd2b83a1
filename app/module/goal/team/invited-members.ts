import { Loader } from '@/global/base/load/loader'
import { toggle } from '@/global/base/item/toggle'
import { renewRecords } from '@/global/request/records'
import { type Flag, type Id, tryReadList, readText, type Text } from '@/global/request/values'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { User } from '@/module/user/user'

/** A person who was invited to a team. */
export class InvitedMember extends User {
  declare sEmail?: Text
  /** Has more rights in the team than others. */
  declare iAllowPermission?: Flag
  declare iTeamId?: Id

  /** Contains the team. Otherwise rights that are just being given would also be shown in the person's other teams. */
  override cacheKey(): string {
    return `${super.cacheKey()} ${this.iTeamId}`
  }
  /** The id may be 0, for people without an account. */
  override getId(): Id {
    return this.iUserId
  }
  override getTitle(): string {
    return readText(this.sEmail)
  }
}

/** The people who were invited to a team. Each can get more rights, or be removed. */
export class InvitedMembers extends Loader<unknown> {
  members: InvitedMember[] = []
  /** The ids of the people who are selected for removal, in the order in which they were selected. */
  selectedMembers: Id[] = []

  constructor(private readonly iTeamId: string) {
    super(
      'goal/membersInviteFetch',
      { iTeamId },
      {
        method: 'post',
        staysOnRefusal: true,
        onReply: reply => {
          // If the reply isn't a list, `!.map` throws, and the screen offers "Try again".
          const members = tryReadList(reply)!.map(member => InvitedMember.from(member, { iTeamId }))
          this.members = renewRecords(this.members, members, member => member.getId())
          // Deselects people who are no longer in the list, because the member can't tap them any more.
          this.selectedMembers = this.selectedMembers.filter(id => members.some(member => member.getId() === id))
        },
      },
    )
  }

  isSelected(member: InvitedMember): boolean {
    return this.selectedMembers.includes(member.getId())
  }
  /** Selects a person for removal, or deselects them. */
  chooseMember(member: InvitedMember): void {
    const id = member.getId()
    const others = this.selectedMembers.filter(other => other !== id)
    this.selectedMembers = this.isSelected(member) ? others : [...others, id]
  }

  /** Removes the people who are selected. */
  async removeMembers(): Promise<void> {
    const { selectedMembers: aUser, iTeamId } = this
    if (!aUser.length) return $modal.alert(t('Please choose at least 1 member to remove.'))
    const onSuccess = () => {
      this.members = this.members.filter(member => !aUser.includes(member.getId()))
      this.selectedMembers = this.selectedMembers.filter(id => !aUser.includes(id))
    }
    const reply = await this.send('goal/removeMembersInvite', { iTeamId, aUser }, { onSuccess })
    // The site may have refused because one of them was already removed on another device.
    if (!reply) void this.reloadIfOutdated()
  }

  /** Gives a person more rights in the team, or takes them away again. */
  async updatePermission(member: InvitedMember): Promise<void> {
    const { iTeamId } = this
    // The same request gives the rights and takes them away: `allowed` says which of the two is meant.
    const api = 'goal/upgradePermissionOnTeam'
    const data = ({ iUserId }: InvitedMember, isOn: boolean) => ({ iUserId, iTeamId, allowed: isOn ? 1 : 0 })
    await toggle(member, { on: api, off: api, flag: 'iAllowPermission', data })
  }
}
