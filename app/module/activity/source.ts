import { firstText } from '@/global/request/values'
import { User } from '@/module/user/user'

/** Whoever posts or is named in posts: a member, a group, a page … Two of different types may have the same id. */
export class Source extends User {
  declare type?: string

  override getType(): string {
    return firstText(this.type, this.sModelType)
  }
}
