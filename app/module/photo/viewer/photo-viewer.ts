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

interface Side {
  direction: Direction
  /** The number of the next page to load. */
  page: number
  /** All photos on this side have loaded. */
  isComplete: boolean
  isLoading: boolean
  /** The last page failed to load. The next swipe tries again. */
  hasLoadFailed: boolean
}

const makeSide = (direction: Direction): Side => ({
  direction,
  page: 1,
  isComplete: false,
  isLoading: false,
  hasLoadFailed: false,
})

/** To be called when a page has loaded, before the next one is requested. `rows` are the photos of that page. */
function markPageLoaded(side: Side, rows: object[]): void {
  side.page++
  side.isComplete = rows.length < PAGE_SIZE
}

/**
 * The photo viewer: `item` is the photo in view, and more photos load on both sides of it. Their order is the site's,
 * which may differ from that of the grid where the photo was tapped.
 */
export class PhotoViewerController extends PhotoActions {
  /** From left to right. */
  photos: Photo[] = []
  readonly loader: Loader<Record<Direction, unknown>>
  private prev = makeSide('prev')
  private next = makeSide('next')
  private readonly baseQuery: Record<string, unknown>

  constructor(link: PhotoLink, leave: () => void) {
    super(Photo.from(link), leave)
    this.baseQuery = {
      sItemType: link.sModelType || 'album_photo',
      iCurrentPhotoId: link.iPhotoId,
      sParentType: link.sParentType ?? '',
      iParentId: getParentId(link),
      sOrder: 'recent',
      iLimit: PAGE_SIZE,
    }
    // The tapped photo shows at once, and its neighbours once they have loaded.
    if (link.sFullPhotoUrl) this.photos = [this.item]
    this.loader = new Loader('photo/slider', undefined, {
      request: this.loadBothSides,
      failText: 'Can not get data from server',
      onRefusal: leave,
      onReply: this.showPhotos,
    })
    onDestroyed(photoDeleted.add(this.removePhoto))
  }

  /** Removes a photo unless it's the one in view: after that one was deleted, the viewer closes. */
  private removePhoto(id: Id): void {
    if (isSameId(this.item.getId(), id)) return
    this.photos = this.photos.filter(photo => !isSameId(photo.getId(), id))
    // Starts again with the first pages for two reasons: on the server the later photos have moved up, so the next page
    // would skip one. And all requests contain the id of the photo that was opened. If that was deleted, they return no
    // photos.
    void this.loader.reloadIfOutdated()
  }

  private getQuery(direction: Direction) {
    return {
      ...this.baseQuery,
      iNextPage: this.next.page,
      iPrevPage: this.prev.page,
      fields: 'id,type,imgNormal,imgFull,title,desc,stats,canEdit,canDelete,user',
      sAction: direction,
    }
  }

  /** Loads the first page of each side. One of the pages includes the photo in view itself. */
  private async loadBothSides() {
    Object.assign(this, { prev: makeSide('prev'), next: makeSide('next') })
    this.baseQuery.iCurrentPhotoId = this.item.getId()
    const load = (direction: Direction) => $http2.get('photo/slider', this.getQuery(direction))
    const [next, prev] = await Promise.all([load('next'), load('prev')])
    return { next, prev }
  }

  private showPhotos({ next, prev }: Record<Direction, unknown>): void {
    const earlierRows = readList(prev)
    const laterRows = readList(next)
    markPageLoaded(this.prev, earlierRows)
    markPageLoaded(this.next, laterRows)
    // The site sends the earlier photos in the order in which they follow when swiping back.
    const loaded = [...earlierRows.reverse(), ...laterRows].map(row => Photo.from(row))
    const photos = renewRecords([this.item, ...this.photos], loaded, photo => photo.getId())
    const isRequestedPhoto = isSameId(this.baseQuery.iCurrentPhotoId, this.item.getId())
    if (photos.includes(this.item)) this.photos = [...new Set(photos)]
    // The requested photo isn't in the response, so it was deleted, and "Photo not found" shows. If the member has
    // swiped on to another photo since, that one stays.
    else if (isRequestedPhoto) this.photos = []
    this.loadNeighbours()
  }

  /** Runs after each swipe, even if it has led back to the same photo. Loads more neighbours, or retries after a failure. */
  setPhoto(photo: Photo): void {
    this.item = photo
    if (this.loader.hasLoadFailed) void this.loader.load()
    else if (this.loader.isReady && !this.loader.isLoading) this.loadNeighbours(true)
  }

  /** Loads a page for a side where few photos are left. One page at a time, and the earlier photos first. */
  private loadNeighbours(retriesFailed = false): void {
    const place = this.photos.indexOf(this.item)
    const photosLeft = { prev: place, next: this.photos.length - place }
    const sides = [this.prev, this.next].filter(side => !side.isComplete && photosLeft[side.direction] < LOAD_AHEAD)
    // A side that failed to load must not hold up the other.
    const workingSide = sides.find(({ hasLoadFailed }) => !hasLoadFailed)
    const side = workingSide ?? (retriesFailed ? sides[0] : undefined)
    if (side && !side.isLoading && this.photos.length) void this.loadMore(side)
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
    // `loadBothSides` may have replaced the sides meanwhile. Then this page is outdated.
    if (!reply || side !== this[side.direction]) return
    const rows = readList(reply)
    markPageLoaded(side, rows)
    const knownKeys = new Set(this.photos.map(photo => photo.cacheKey()))
    const newPhotos = rows.map(row => Photo.from(row)).filter(photo => !knownKeys.has(photo.cacheKey()))
    if (side.direction === 'next') this.photos = [...this.photos, ...newPhotos]
    else this.photos = [...newPhotos.reverse(), ...this.photos]
    this.loadNeighbours()
  }
}
