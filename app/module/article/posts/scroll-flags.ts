import { nextTick, onMounted, onScopeDispose, ref, type Ref, watch } from 'vue'
import type { ListController } from '@/global/base/list/list-controller'

/**
 * Tells when `TopTabs` should be shown. `isScrolled` is true once the member has scrolled down by `distance` pixels.
 * `isShort` is true if all rows are loaded and too few to scroll that far. `content` is the element around the rows.
 */
export function useTabPlacement(content: Ref<HTMLElement | null>, list: ListController<any>, distance: number) {
  const isScrolled = ref(false)
  const isShort = ref(false)
  let scroller: HTMLElement | undefined

  const updateTabPlacement = () => {
    if (!scroller || !content.value) return
    const moreRowsFollow = list.isLoading || (list.canLoadMore && !list.hasLoadFailed)
    isShort.value = !moreRowsFollow && content.value.offsetHeight < scroller.clientHeight + distance
    // Never true for a short list. Its tabs are always visible above the rows, and may make the screen high enough to
    // scroll by `distance`. `TopTabs` would then show the tabs a second time.
    isScrolled.value = !isShort.value && scroller.scrollTop >= distance
  }
  onMounted(async () => {
    scroller = await content.value?.closest('ion-content')?.getScrollElement()
    scroller?.addEventListener('scroll', updateTabPlacement, { passive: true })
    updateTabPlacement()
  })
  onScopeDispose(() => scroller?.removeEventListener('scroll', updateTabPlacement))
  watch(
    () => [list.growth, list.isLoading, list.canLoadMore, list.hasLoadFailed],
    () => nextTick(updateTabPlacement),
  )
  return { isScrolled, isShort }
}
