import { Model } from '@/global/base/Model'

export class Comment extends Model {
  override idAttribute = 'iCommentId'
  override sModelType = 'activity_comment'
  override user: Model['user'] & { type?: string } = {}

  getContent(): string {
    return this.sContent || ''
  }
  override getPosterId() {
    return this.user.id
  }
  override getPosterType(): string {
    return this.user.type || 'user'
  }
  override getPosterTitle(): string {
    return this.user.title || ''
  }
  override getPosterImageSrc(): string {
    return this.user.img || ''
  }
}
