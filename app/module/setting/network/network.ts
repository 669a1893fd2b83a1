import { Model } from '@/global/base/item/model'
import { type Toggle, toggle } from '@/global/base/item/toggle'
import { type Count, type Flag, isSet, readInteger } from '@/global/request/values'
import { t } from '@/global/language/language'

export class Network extends Model {
  override idAttribute = 'iNetworkId'
  override sModelType = 'network'

  declare iMemberCount?: Count
  declare bIsMember?: Flag

  getTotalMember(): number {
    return readInteger(this.iMemberCount)
  }
  isMember(): boolean {
    return isSet(this.bIsMember)
  }
}

const membership: Toggle<Network> = {
  on: 'network/join_network',
  off: 'network/leave_network',
  flag: 'bIsMember',
  count: 'iMemberCount',
  data: network => ({ iNetworkId: network.getId() }),
  options: { busyField: 'isProcessing' },
}

/** Joins or leaves a network. If the member can't join, the site's reason isn't shown. */
export async function toggleMembership(network: Network): Promise<void> {
  if (network.isProcessing) return
  await toggle(
    network,
    membership,
    network.isMember()
      ? { toast: ({ message }) => message || t('You have left this network'), failText: 'Can not leave this network' }
      : { toast: 'Joined successfully!', failText: 'Can not join this network', hidesReason: true },
  )
}
