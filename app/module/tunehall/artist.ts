import { readText, type Id, type Text } from '@/global/request/values'
import { dropBlankMarkup } from '@/global/text/edited'
import { Music } from '@/module/music/music'
import type { Genre } from './tune'

export class Artist extends Music {
  override idAttribute = 'iArtistId'

  declare iArtistId?: Id
  declare sLocation?: Text
  declare sFullDescription?: Text
  declare aGenres?: Genre[] | false | null

  override getType(): string {
    return this.sModelType || 'vtmusic_artist'
  }
  getLocation(): string {
    return readText(this.sLocation)
  }
  getFullDescription(): string {
    return dropBlankMarkup(this.sFullDescription)
  }
}
