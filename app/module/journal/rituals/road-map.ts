import { defineAsyncComponent, markRaw } from 'vue'
import { chatbubbleEllipsesOutline, checkboxOutline, flashOutline, imagesOutline, leafOutline } from 'ionicons/icons'
import type { Ritual } from './ritual'

/** Also used by the screen with ideas for affirmations. */
export const SAVE_ROAD_MAP = 'goal/saveRoadmap'

/** The member's own road map, on which they prepare for the week. Teams have another kind of road map. */
export const roadMap: Ritual = {
  title: 'Road Map',
  help: {
    icon: flashOutline,
    title: 'Power Up your week!',
    text: 'Road Map is a weekly ritual that helps to put yourself in an empowered and confident state of mind',
  },
  requests: { load: 'goal/getPersonalRoadmaps', save: SAVE_ROAD_MAP, remove: 'goal/deletePersonalRoadmap' },
  fields: { id: 'personalroadmap_id', groupId: 'type', sentGroupId: 'sType' },
  sendsAllInputs: true,
  groups: [
    {
      id: 'meditation',
      inputName: 'meditation',
      title: 'Meditation',
      icon: leafOutline,
      guidance:
        'Take a minute to sit in silence, relax and calm your mind. Try not to think about anything else except for the things in your life that you’re grateful for. If it helps, feel free to write these things down in the space below.',
      empty: 'Meditation cannot be empty!',
    },
    {
      id: 'affirmations',
      inputName: 'affirmations',
      title: 'Affirmations',
      icon: chatbubbleEllipsesOutline,
      empty: 'Affirmations cannot be empty!',
      link: { text: 'Need ideas?', address: '#/app/affirmations-ideas' },
    },
    {
      inputName: 'board',
      title: 'Visualization',
      icon: imagesOutline,
      content: markRaw(defineAsyncComponent(() => import('@/module/article/board/board-strip.vue'))),
    },
    {
      id: 'action',
      inputName: 'actionItem',
      title: 'Action Items',
      icon: checkboxOutline,
      guidance: 'Take a minute to write down what results you’re committed to achieving for the day or the week ahead.',
      empty: 'Action Item cannot be empty!',
    },
    {
      // The only id that the site writes with a capital letter.
      id: 'Energize',
      inputName: 'energize',
      title: 'Energize',
      icon: flashOutline,
      guidance:
        'Stand up, move around, do some jumping jacks for 60 seconds and get your heart rate up. By getting energized and waking yourself up you are increasing your ability to be alert and focused.',
      empty: 'Energize cannot be empty!',
    },
  ],
}
