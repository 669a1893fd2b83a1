import { Geolocation } from '@capacitor/geolocation'

/** Roughly where the phone is. The first time, the phone asks its owner whether the app may know. */
export async function getPosition(): Promise<{ latitude: number; longitude: number }> {
  const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: false, timeout: 20_000 })
  return coords
}
