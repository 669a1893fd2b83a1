import { openModal } from '@/global/dialog/overlay'
import { definePackage } from '@/global/screens'
import { placePicker } from '@/global/base/form/place'

export default definePackage({
  name: 'location',
  feed: () => import('./feed'),
  start() {
    placePicker.pick = (title, place) => openModal(() => import('./find-place.vue'), { title, place })
  },
})
