import type Swiper from 'swiper'
import { whileScreenOpen } from '@/global/visit/while-open'

/** Methods that the library's types leave out. */
type Listener = Swiper & Record<'attachEvents' | 'detachEvents', () => void>

/**
 * Removes a swiper's event listeners while another screen is open. They listen to touches on the whole page, and would slow
 * down scrolling on the other screen.
 */
export function pauseWhileClosed(getSwiper: () => Swiper | undefined): void {
  const callSwiper = (name: 'attachEvents' | 'detachEvents') => {
    const swiper = getSwiper() as Listener | undefined
    if (swiper && !swiper.destroyed) swiper[name]()
  }
  whileScreenOpen(() => {
    callSwiper('attachEvents')
    return () => callSwiper('detachEvents')
  })
}
