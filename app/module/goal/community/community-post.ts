import type { Reply } from '@/global/request/reply'
import { onReturnToScreen } from '@/global/visit/while-open'
import type { FeedController } from '@/module/activity/list/feed-list'
import { Post } from '@/module/activity/post/post'
import { Composer } from '@/module/activity/write/composer'
import { toMentionText } from '@/module/activity/write/mention-text'
import { Attachments } from '@/module/attachment/attachments'

/** The controller of a short post that is written above a feed, and then appears in that feed. */
export class CommunityPost extends Composer {
  /** With `true`, the site's message about a link isn't shown. */
  override readonly attachments = new Attachments(true)
  /** The buttons below the text box are visible: from the first tap on the box until the post is sent. */
  isOpen = false

  /** The post goes to the wall of the member `iUserId`, or to the author's own. */
  constructor(
    private readonly feed: FeedController,
    iUserId?: string,
  ) {
    super('user', iUserId)
    // Nothing has to be loaded before the member can write.
    this.isReady = true
    this.entered.markSaved()
    // While this screen was hidden, the member may have opened the same address again. Then their text has moved to the
    // new screen, so it no longer counts as unsaved here. It's removed, because it may have been sent from there.
    onReturnToScreen(() => {
      const hasTextMoved = !this.entered.isUnsaved()
      if (hasTextMoved) this.clearForm()
    })
  }

  /** Opens the form too, so that the member sees the restored text. */
  protected override restoreEntered(entered: object): void {
    super.restoreEntered(entered)
    this.isOpen = true
  }

  protected override getText(): string {
    return super.getText().trim()
  }

  /** A post with a photo or a link needs no text. */
  protected override isValidData(): boolean {
    const { attachmentItem, isProcessingAttach } = this.attachments
    return !!attachmentItem || isProcessingAttach || super.isValidData()
  }

  /** No message, because the member sees the new post in the feed. */
  protected override getSavedMessage(): string {
    return ''
  }

  private clearForm(): void {
    this.statusText = toMentionText()
    this.attachments.removeAttachment()
    this.entered.markSaved()
  }

  /** Empties and closes the form, and shows the new post in the feed. If the reply lacks the post, the feed is loaded again. */
  protected override closeForm(reply: Reply): void {
    this.clearForm()
    this.isOpen = false
    const hasNewPost = !!Post.from(reply).getId()
    if (hasNewPost) this.feed.addNew([reply])
    else void this.feed.reloadIfOutdated()
  }
}
