import { Geolocation } from '@capacitor/geolocation'

/**
 * Returns the position of the phone. Unless `isExact` is true, that of a newer Android phone may be wrong by about two
 * kilometres. The first time, the phone asks the member for permission.
 */
export async function getPosition(isExact = false): Promise<{ latitude: number; longitude: number }> {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: isExact, timeout: 20_000 })
  return coords
}
