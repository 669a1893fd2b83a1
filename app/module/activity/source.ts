import { firstText } from '@/global/request/values'
import { User } from '@/module/user/user'

/** Somebody who writes posts or is named in them: a member, a group, a page … Different types may have the same ids. */
export class Source extends User {
  declare type?: string

  override getType(): string {
    return firstText(this.type, this.sModelType)
  }
}
