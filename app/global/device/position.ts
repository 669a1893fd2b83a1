import { Geolocation } from '@capacitor/geolocation'

/**
 * Returns the position of the phone. On a newer Android phone, it may be wrong by about two kilometres, unless
 * `isExact` is true. The first time, the phone asks the member for permission.
 */
export async function getPosition(isExact = false): Promise<{ latitude: number; longitude: number }> {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: isExact, timeout: 20_000 })
  return coords
}
