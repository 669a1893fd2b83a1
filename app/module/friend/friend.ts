import { peopleOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import type { Query } from '@/global/base/list/paging'
import { User } from '@/module/user/user'

/** A member from a list of friends. `isOwner` compares their own id with that of the signed-in member. */
export class Friend extends User {
  override getPosterId() {
    return this.getId()
  }
}

const query = {
  sSearch: '',
  iAmountOfFriend: 20,
  sAction: 'all',
  fields: 'id,title,imgIcon,friend,totalMutualFriend',
}

/** Creates the list of the signed-in member's friends. `more` can name another member, or `sAction: 'mutual'`. */
export const createFriendList = (more?: Query): ListController<Friend> =>
  new ListController({
    apiService: 'friend/fetch',
    itemModel: Friend,
    query: { ...query, ...more },
    emptyText: 'No friends found',
    icon: peopleOutline,
  })
