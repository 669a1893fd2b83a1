import { locationOutline } from 'ionicons/icons'
import { ListController } from '@/global/base/list/list-controller'
import { byToken } from '@/global/base/list/paging'
import { getPosition } from '@/global/device/position'
import { $modal } from '@/global/dialog/modal'
import { t } from '@/global/language/language'
import { Location } from './location'
import { findPlaces, type Point } from './map-service'

/** The list of places near the phone: all of them, or those that match a `keyword`. */
export class PlaceList extends ListController<Location> {
  /** Where the phone is, once that's known. */
  coords?: Point

  /** `leave` closes the window. It's called if the phone can't tell where it is. */
  constructor(leave: () => void) {
    const isExact = true
    const position = getPosition(isExact)
    super({
      itemModel: Location,
      load: async (query, settings) => {
        const { latitude, longitude } = await position
        const around = { radius: 2000, location: `${latitude},${longitude}` }
        return findPlaces('nearbysearch', { ...around, ...query }, settings)
      },
      getRows: reply => reply.results,
      paging: byToken('pagetoken', reply => reply.next_page_token),
      noMoreText: 'No more locations',
      emptyText: 'No locations found.',
      icon: locationOutline,
    })
    const explainFailure = (error: Error) => {
      if (this.closed) return
      void $modal.alert(error.message || t('Device cannot get your current position'))
      setTimeout(leave, 1000)
    }
    position.then(({ latitude: lat, longitude: lng }) => (this.coords = { lat, lng }), explainFailure)
  }
}
