import { readList, readText } from '@/global/request/values'
import { isSame, mergeNewest } from '@/global/base/form/merge-changes'
import { Loader } from '@/global/base/load/loader'
import { $modal } from '@/global/dialog/modal'
import { $http2 } from '@/global/request/http2'
import { HttpError, type Reply } from '@/global/request/reply'
import { getErrorMessage } from '@/global/request/send'
import { plainText } from '@/global/text/markup'
import { Location } from '@/module/location/location'
import { User } from '@/module/user/user'
import { readKnownAudiences } from './audience'
import { Composer } from './composer'
import { readPost } from './read-post'

/** The form that changes a post: its text, tagged friends and audience. All other fields are sent back unchanged. */
export class EditPost extends Composer {
  override readonly title = 'Edit Feed'
  override readonly button = 'Save'
  private loaded: Reply = {}
  /** What `collectEntered` of the parent class returned before the member changed anything. */
  private loadedEntries: Record<string, unknown> = {}

  /** `itemType` and `itemId` say on whose wall the post is. If it isn't on any, they are empty. */
  constructor(iActionId: string, itemType = '', itemId?: string) {
    super(itemType || 'user', itemId)
    // The loaded text may have mentions, which are sent back as such.
    this.isAdvFeed = true
    this.loader = new Loader(
      'feed/view',
      { iActionId, sItemType: itemType || undefined },
      {
        replyNeeds: 'iActionId',
        skipsReload: () => this.entered.getChangedFields().length > 0,
        request: this.loadFormData,
        onReply: this.fillForm,
      },
    )
  }

  /** False only for a post on another member's wall. */
  override get canChooseAudience(): boolean {
    return this.subject.sSubjectType !== 'user' || this.isOnOwnWall()
  }

  private async loadFormData(data: object): Promise<Reply> {
    const showError = (error: unknown) => {
      // An automatic retry or a reload in the background fails without an alert, and is repeated.
      const isInBackground = this.isReady || this.error
      if (!this.closed && !isInBackground)
        void $modal.alert(getErrorMessage(error, 'Can not load emoticons from server'))
    }
    const emoticons = await $http2.get('feed/emoticons').catch(showError)
    const post = await $http2.get<Reply>('feed/view', data, { cache: false, replyNeeds: 'iActionId' })
    // Without the list of emoticons, saving would delete those in the post. So this fails as if the site couldn't be
    // reached, and the screen offers "Try again" instead of the form.
    const mayHaveEmoticons = /<img/i.test(readText(post.sContent))
    if (mayHaveEmoticons && !emoticons) throw new HttpError(0)
    if (emoticons) this.aEmoticons = readList(emoticons)
    return post
  }

  /** Returns only what the member has changed. When the form is restored, the rest comes from the site again. */
  protected override collectEntered(): Record<string, unknown> {
    const entered = super.collectEntered()
    const isChanged = (name: string) => JSON.stringify(entered[name]) !== JSON.stringify(this.loadedEntries[name])
    return Object.fromEntries(Object.entries(entered).filter(([name]) => isChanged(name)))
  }
  protected override restoreEntered(changed: object): void {
    super.restoreEntered({ ...this.loadedEntries, ...changed })
  }

  private fillForm(post: Reply): void {
    this.loaded = post
    this.statusText = readPost(readText(post.sContent), this.aEmoticons)
    this.tagFriendsList = readList(post.aTagFriends).map(friend => User.from(friend))
    this.privacyList = readKnownAudiences(post.aCanView)
    const { title, lat, lon: lng } = post.aMap || {}
    if (title) this.location = Location.from({ name: plainText(title), geometry: { location: { lat, lng } } })
    this.loadedEntries = super.collectEntered()
    this.entered.markSaved()
    this.isReady = true
  }

  /** Adds what was changed elsewhere since the post was loaded. Returns true if that was also changed here. */
  private mergeNewestPost(post: Reply): boolean {
    const changed = this.collectEntered()
    const { loadedEntries: entriesBefore } = this
    this.fillForm(post)
    this.restoreEntered(changed)
    const isChangedElsewhere = (name: string) => !isSame(entriesBefore[name], this.loadedEntries[name])
    return Object.keys(changed).some(isChangedElsewhere)
  }

  protected override save(): Promise<Reply | undefined> {
    // The fields of the form come last, because they replace those of the loaded post.
    const getData = () => ({ ...this.subject, ...this.loaded, ...this.getPostFields() })
    // The site may already have an earlier edit by this member, which is no conflict.
    const wasSentBefore = this.entered.isUnsure()
    const sendNewest = async () => {
      await mergeNewest(this.loader!, post => this.mergeNewestPost(post) && !wasSentBefore)
      this.entered.markUnsure()
      return $http2.post('feed/edit_post', getData())
    }
    return this.send('feed/edit_post', getData(), { request: sendNewest, onSuccess: this.entered.markSaved })
  }
}
