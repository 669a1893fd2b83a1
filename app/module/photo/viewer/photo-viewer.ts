import { Loader } from '@/global/base/load/loader'
import { renewRecords } from '@/global/request/records'
import { type Id, isSameId, readList } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import { onDestroyed } from '@/global/visit/while-open'
import { getParentId, Photo, photoDeleted, type PhotoLink } from '../photo'
import { PhotoActions } from './photo-actions'

const PAGE_SIZE = 10
/** More photos load once fewer than this many are left on a side. */
const LOAD_AHEAD = 8

type Direction = 'next' | 'prev'

class Side {
  /** The number of the next page to load. */
  page = 1
  /** All photos on this side have loaded. */
  isComplete = false
  isLoading = false
  /** The last page failed to load. The next swipe tries again. */
  hasLoadFailed = false

  constructor(readonly direction: Direction) {}

  /** To be called when a page has loaded, before the next one is requested. `rows` are the photos of that page. */
  markPageLoaded(rows: object[]): void {
    this.page++
    this.isComplete = rows.length < PAGE_SIZE
  }
}

/**
 * The photo viewer: `item` is the photo in view, and more photos load on both sides of it. Their order is the site's,
 * which may differ from that of the grid where the photo was tapped.
 */
export class PhotoViewerController extends PhotoActions {
  /** From left to right. */
  photos: Photo[] = []
  readonly loader: Loader<Record<Direction, unknown>>
  private prev = new Side('prev')
  private next = new Side('next')
  /** The photo from which the site counts the pages on both sides. It stays the same while the member swipes on. */
  private startId?: Id

  /** `leave` closes the viewer. */
  constructor(
    private readonly link: PhotoLink,
    leave: () => void,
  ) {
    super(Photo.from(link), leave)
    // The tapped photo shows at once, and its neighbours once they have loaded.
    if (link.sFullPhotoUrl) this.photos = [this.item]
    this.loader = new Loader('photo/slider', undefined, {
      request: this.loadFirstPages,
      failText: 'Can not get data from server',
      onRefusal: leave,
      onReply: this.showFirstPages,
    })
    onDestroyed(photoDeleted.add(this.removeDeletedPhoto))
  }

  /** Removes a photo unless it's the one in view: after that one was deleted, the viewer closes. */
  private removeDeletedPhoto(id: Id): void {
    if (isSameId(this.item.getId(), id)) return
    this.photos = this.photos.filter(photo => !isSameId(photo.getId(), id))
    // The deletion has outdated the loaded data, so this starts again with the first pages. The next page would skip a photo,
    // because later ones have moved up on the server. And if `startId` was deleted, the site returns no photos at all.
    void this.loader.reloadIfOutdated()
  }

  /** Returns the number of photos, or undefined while there may be more than have loaded. */
  getCount(): number | undefined {
    return this.prev.isComplete && this.next.isComplete ? this.photos.length : undefined
  }

  private getQuery(direction: Direction) {
    const { link } = this
    return {
      sItemType: link.sModelType || 'album_photo',
      iCurrentPhotoId: this.startId,
      sParentType: link.sParentType ?? '',
      iParentId: getParentId(link),
      sOrder: 'recent',
      iLimit: PAGE_SIZE,
      iNextPage: this.next.page,
      iPrevPage: this.prev.page,
      fields: 'id,type,imgNormal,imgFull,title,desc,stats,canEdit,canDelete,user',
      sAction: direction,
    }
  }

  /** Loads the first page of each side. At least one of the pages includes the photo in view itself. */
  private async loadFirstPages() {
    Object.assign(this, { prev: new Side('prev'), next: new Side('next') })
    this.startId = this.item.getId()
    const load = (direction: Direction) => $http2.get('photo/slider', this.getQuery(direction))
    const [next, prev] = await Promise.all([load('next'), load('prev')])
    return { next, prev }
  }

  private showFirstPages({ next, prev }: Record<Direction, unknown>): void {
    const earlierRows = readList(prev)
    const laterRows = readList(next)
    this.prev.markPageLoaded(earlierRows)
    this.next.markPageLoaded(laterRows)
    // The site sends the earlier photos in the order in which they follow when swiping back.
    const loaded = [...earlierRows.reverse(), ...laterRows].map(row => Photo.from(row))
    // Photos that are already shown keep their records. `this.item` is among them, because `this.photos` may still be empty.
    const records = renewRecords([this.item, ...this.photos], loaded, photo => photo.getId())
    // If both pages include the photo with `startId`, its record is there twice.
    const photos = [...new Set(records)]
    // If the member has swiped on since the request, their photo may be on a later page. Then the photos stay as they are.
    const hasSwipedOn = !isSameId(this.item.getId(), this.startId)
    if (photos.includes(this.item)) this.photos = photos
    // The photo in view was deleted, so "Photo not found" shows.
    else if (!hasSwipedOn) this.photos = []
    this.ensureNeighbours()
  }

  /** Runs after each swipe, even if it has led back to the same photo. Loads more neighbours, or retries after a failure. */
  onSwipe(photo: Photo): void {
    this.item = photo
    if (this.loader.hasLoadFailed) void this.loader.load()
    // If the first pages are still loading, `showFirstPages` calls `ensureNeighbours` after that.
    else if (this.loader.isReady && !this.loader.isLoading) this.ensureNeighbours({ retriesFailed: true })
  }

  /** Loads a page for a side where few photos are left, first for the earlier photos. `loadMore` then calls this again. */
  private ensureNeighbours({ retriesFailed = false } = {}): void {
    if (!this.photos.length) return
    const place = this.photos.indexOf(this.item)
    // The photo in view counts among the next ones.
    const photosLeft = { prev: place, next: this.photos.length - place }
    const sides = [this.prev, this.next].filter(side => !side.isComplete && photosLeft[side.direction] < LOAD_AHEAD)
    const failedSide = sides.find(({ hasLoadFailed }) => hasLoadFailed)
    const otherSide = sides.find(({ hasLoadFailed }) => !hasLoadFailed)
    // The side that has failed comes last, so that it doesn't hold up the other.
    const side = otherSide ?? (retriesFailed ? failedSide : undefined)
    if (side && !side.isLoading) void this.loadMore(side)
  }

  private async loadMore(side: Side): Promise<void> {
    side.isLoading = true
    const reply = await this.send('photo/slider', this.getQuery(side.direction), {
      method: 'get',
      toast: false,
      // Only the first failure shows a message, not the retries that follow.
      quiet: side.hasLoadFailed,
      failText: 'Can not get data from server',
    })
    side.isLoading = false
    side.hasLoadFailed = !reply
    // `loadFirstPages` may have replaced the sides meanwhile. Then this page is outdated.
    if (!reply || side !== this[side.direction]) return
    const rows = readList(reply)
    side.markPageLoaded(rows)
    const isNew = (photo: Photo) => !this.photos.some(known => isSameId(known.getId(), photo.getId()))
    const newPhotos = rows.map(row => Photo.from(row)).filter(isNew)
    if (side.direction === 'next') this.photos = [...this.photos, ...newPhotos]
    else this.photos = [...newPhotos.reverse(), ...this.photos]
    this.ensureNeighbours()
  }
}
