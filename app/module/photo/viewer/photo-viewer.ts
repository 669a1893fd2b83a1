import { Loader } from '@/global/base/load/loader'
import { renewRecords } from '@/global/request/records'
import { type Id, isSameId, readList } from '@/global/request/values'
import { $http2 } from '@/global/request/http2'
import { onGone } from '@/global/visit/while-open'
import { getParentId, Photo, photoDeleted, type PhotoLink } from '../photo'
import { PhotoActions } from './photo-actions'

const PAGE_SIZE = 10
/** More photos are asked for when fewer than these are left on a side. */
const LOAD_AHEAD = 8

type Direction = 'next' | 'prev'

interface Side {
  direction: Direction
  page: number
  isOver: boolean
  isLoading: boolean
  /** The last load went wrong: it's tried again with the next swipe. */
  isLost: boolean
}

const makeSide = (direction: Direction): Side => ({
  direction,
  page: 1,
  isOver: false,
  isLoading: false,
  isLost: false,
})

/** One photo on the screen, `item`, and those around it. The site knows their order: the grid may have another. */
export class PhotoViewerController extends PhotoActions {
  /** From left to right. */
  photos: Photo[] = []
  readonly loader: Loader<Record<Direction, unknown>>
  private prev = makeSide('prev')
  private next = makeSide('next')
  private readonly opened: Record<string, unknown>

  constructor(link: PhotoLink, leave: () => void) {
    super(Photo.from(link), leave)
    this.opened = {
      sItemType: link.sModelType || 'album_photo',
      iCurrentPhotoId: link.iPhotoId,
      sParentType: link.sParentType ?? '',
      iParentId: getParentId(link),
      sOrder: 'recent',
      iLimit: PAGE_SIZE,
    }
    // The member sees the photo that they tapped at once.
    if (link.sFullPhotoUrl) this.photos = [this.item]
    this.loader = new Loader('photo/slider', undefined, {
      via: this.loadBothSides,
      failText: 'Can not get data from server',
      refused: leave,
      take: this.begin,
    })
    onGone(photoDeleted.add(this.drop))
  }

  /** With the one in sight the viewer closes. */
  private drop(id: Id): void {
    if (isSameId(this.item.getId(), id)) return
    this.photos = this.photos.filter(photo => !isSameId(photo.getId(), id))
    // On the site the others have moved up: the next page would lack one, and there may be none for the photo that's gone.
    void this.loader.renew()
  }

  private getQuery(direction: Direction) {
    return {
      ...this.opened,
      iNextPage: this.next.page,
      iPrevPage: this.prev.page,
      fields: 'id,type,imgNormal,imgFull,title,desc,stats,canEdit,canDelete,user',
      sAction: direction,
    }
  }

  /** One of the two first pages holds the opened photo itself. */
  private async loadBothSides() {
    Object.assign(this, { prev: makeSide('prev'), next: makeSide('next') })
    this.opened.iCurrentPhotoId = this.item.getId()
    const load = (direction: Direction) => $http2.get('photo/slider', this.getQuery(direction))
    const [next, prev] = await Promise.all([load('next'), load('prev')])
    return { next, prev }
  }

  private begin({ next, prev }: Record<Direction, unknown>): void {
    const rows = [...this.takePage(this.prev, prev).reverse(), ...this.takePage(this.next, next)]
    const fresh = rows.map(row => Photo.from(row))
    const photos = renewRecords([this.item, ...this.photos], fresh, photo => photo.getId())
    if (photos.includes(this.item)) this.photos = [...new Set(photos)]
    // Else the member has swiped on beyond these.
    else if (isSameId(this.opened.iCurrentPhotoId, this.item.getId())) this.photos = []
    this.loadNearby()
  }

  private takePage(side: Side, reply: unknown): object[] {
    const rows = readList(reply)
    side.page++
    side.isOver = rows.length < PAGE_SIZE
    return rows
  }

  /** After each swipe, wherever it has led. */
  show(photo: Photo): void {
    this.item = photo
    if (this.loader.isLost) void this.loader.load()
    else if (this.loader.isReady && !this.loader.isLoading) this.loadNearby(true)
  }

  /** Asks for more where the photos come to an end: one page at a time, and the earlier ones first. */
  private loadNearby(isSwipe = false): void {
    const place = this.photos.indexOf(this.item)
    const isNear = { prev: place < LOAD_AHEAD, next: this.photos.length - place < LOAD_AHEAD }
    const sides = [this.prev, this.next].filter(({ direction, isOver }) => isNear[direction] && !isOver)
    // A side that failed to load must not hold up the other.
    const side = sides.find(({ isLost }) => !isLost) ?? (isSwipe ? sides[0] : undefined)
    if (side && !side.isLoading && this.photos.length) void this.loadMore(side)
  }

  private async loadMore(side: Side): Promise<void> {
    side.isLoading = true
    const reply = await this.send('photo/slider', this.getQuery(side.direction), {
      method: 'get',
      toast: false,
      // The failure is shown only once.
      quiet: side.isLost,
      failText: 'Can not get data from server',
    })
    side.isLoading = false
    side.isLost = !reply
    // All may have been read again meanwhile, and its pages be counted anew.
    if (!reply || side !== this[side.direction]) return
    const known = new Set(this.photos.map(photo => photo.cacheKey()))
    const rows = this.takePage(side, reply).map(row => Photo.from(row))
    const photos = rows.filter(photo => !known.has(photo.cacheKey()))
    this.photos = side.direction === 'next' ? [...this.photos, ...photos] : [...photos.reverse(), ...this.photos]
    this.loadNearby()
  }
}
