import { nextTick, onMounted, onScopeDispose, ref, type Ref, watch } from 'vue'
import type { ListController } from '@/global/base/list/list-controller'

/**
 * For tabs that take the place of the title bar on the way down. `isScrolled`: the member has scrolled by `distance`
 * pixels. `isShort`: all rows are there, and too few to scroll that far. `content` holds the rows.
 */
export function watchScroll(content: Ref<HTMLElement | null>, list: ListController<any>, distance: number) {
  const isScrolled = ref(false)
  const isShort = ref(false)
  let scroller: HTMLElement | undefined

  const look = () => {
    if (!scroller || !content.value) return
    const isWhole = !list.isLoading && (!list.canLoadMore || list.hasLoadFailed)
    isShort.value = isWhole && content.value.offsetHeight < scroller.clientHeight + distance
    // The tabs that stand above a few rows may make these long enough to scroll.
    isScrolled.value = !isShort.value && scroller.scrollTop >= distance
  }
  onMounted(async () => {
    scroller = await content.value?.closest('ion-content')?.getScrollElement()
    scroller?.addEventListener('scroll', look, { passive: true })
    look()
  })
  onScopeDispose(() => scroller?.removeEventListener('scroll', look))
  watch(
    () => [list.growth, list.isLoading, list.canLoadMore, list.hasLoadFailed],
    () => nextTick(look),
  )
  return { isScrolled, isShort }
}
