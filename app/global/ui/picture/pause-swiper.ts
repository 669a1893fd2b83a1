import type Swiper from 'swiper'
import { whileScreenOpen } from '@/global/visit/while-open'

/** With the methods that the library's types leave out. */
type FullSwiper = Swiper & Record<'attachEvents' | 'detachEvents', () => void>

/**
 * Removes a swiper's event listeners while another screen is open. They listen to touches on the whole page, and would slow
 * down scrolling on the other screen.
 */
export function pauseSwiperWhileClosed(getSwiper: () => Swiper | undefined): void {
  /** Returns undefined before the swiper is created, and after it was destroyed. */
  const findUsableSwiper = () => {
    const swiper = getSwiper() as FullSwiper | undefined
    return swiper?.destroyed ? undefined : swiper
  }
  whileScreenOpen(() => {
    findUsableSwiper()?.attachEvents()
    return () => findUsableSwiper()?.detachEvents()
  })
}
