import type Swiper from 'swiper'
import { whileOpen } from '@/global/visit/while-open'

/** What the library's types leave out. */
type Listener = Swiper & Record<'attachEvents' | 'detachEvents', () => void>

/** A swiper listens to touches anywhere, and scrolling waits for that. So it rests while its screen is kept. */
export function pauseSwiper(find: () => Swiper | undefined): void {
  const call = (name: 'attachEvents' | 'detachEvents') => {
    const swiper = find() as Listener | undefined
    if (swiper && !swiper.destroyed) swiper[name]()
  }
  whileOpen(() => {
    call('attachEvents')
    return () => call('detachEvents')
  })
}
