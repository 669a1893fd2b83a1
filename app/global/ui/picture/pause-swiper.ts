import type Swiper from 'swiper'
import { whileScreenOpen } from '@/global/visit/while-open'

/**
 * Removes a swiper's event listeners while another screen is open. They listen to touches on the whole page, and would slow
 * down scrolling on the other screen.
 */
export function pauseSwiperWhileClosed(getSwiper: () => Swiper | undefined): void {
  /** Returns undefined before the swiper is created, and after it was destroyed. */
  const findUsableSwiper = () => {
    const swiper = getSwiper()
    return swiper?.destroyed ? undefined : swiper
  }
  whileScreenOpen(() => {
    findUsableSwiper()?.attachEvents()
    return () => {
      const swiper = findUsableSwiper()
      if (!swiper) return
      swiper.detachEvents()
      // A finger that is on the pictures now will be lifted on another screen. Swiper would wait for it, and ignore others.
      Object.assign(swiper.touchEventsData, { pointerId: null, touchId: null, isTouched: false, isMoved: false })
      swiper.emit('touchEnd')
    }
  })
}
