import { Model } from '@/global/base/item/model'
import { readText } from '@/global/request/values'
import { getMapImageSrc, type Point } from './map-service'

/** A place from the map service. Its texts are plain text, unlike those of the site. */
export class Location extends Model {
  override idAttribute = 'place_id'
  override sModelType = 'location'

  declare name?: string
  declare vicinity?: string
  /** The whole address. Only places that were found by their address have it. */
  declare formatted_address?: string
  declare icon?: string
  declare geometry?: { location?: Point }

  override getTitle(): string {
    return readText(this.name)
  }
  override getDescription(): string {
    return readText(this.vicinity ?? this.formatted_address)
  }
  getIconSrc(): string {
    return readText(this.icon)
  }
  getCoords(): Point {
    return this.geometry?.location ?? { lat: 0, lng: 0 }
  }
  override getImageSrc(zoom = 14, width = 100, height = 100): string {
    return getMapImageSrc(this.getCoords(), zoom, width, height)
  }
}
