import { Geolocation } from '@capacitor/geolocation'

/**
 * Where the phone is. Unless it's to be exact, newer Android phones tell it only to about two kilometres. The first time,
 * the phone asks the member for permission.
 */
export async function getPosition(isExact = false): Promise<{ latitude: number; longitude: number }> {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: isExact, timeout: 20_000 })
  return coords
}
