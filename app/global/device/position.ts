import { Geolocation } from '@capacitor/geolocation'

/** Where the phone is, roughly. The first time, the phone asks the member for permission. */
export async function getPosition(): Promise<{ latitude: number; longitude: number }> {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: false, timeout: 20_000 })
  return coords
}
