import { User } from '@/module/user/model/user'

export class Friend extends User {
  override getPosterId() {
    return this.getId()
  }
}

/** What a list of friends asks for; a profile's tabs add whose friends they are. */
export const friendQuery = () => ({
  sSearch: '',
  iPage: 1,
  iAmountOfFriend: 20,
  sAction: 'all',
  fields: 'id,title,imgIcon,friend,totalMutualFriend',
})
