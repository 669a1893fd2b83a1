import { computed, reactive, ref } from 'vue'
import { readText } from '@/global/request/values'
import type { Tab } from '@/global/ui/page/tab-panels.vue'
import Activity from './post/activity.vue'
import type { Profile } from './profile'
import Overview from './about/overview.vue'
import { getProfileParts } from './parts'

/** The tabs of a profile: the member's activity, and what packages add. A mentor's profile opens with an overview. */
export function useProfileTabs(member: Profile) {
  const chosen = ref<string>()
  /** Whether a package's tab has something to show, by the tab's id. The overview finds that out. */
  const hasContent: Record<string, boolean> = reactive({})
  const tab = computed({
    get: () => chosen.value ?? (member.isMentor() ? 'overview' : 'activity'),
    set: id => (chosen.value = id),
  })

  const getTabs = (): Tab[] => {
    const { tabs = [], box } = getProfileParts() ?? {}
    const isMentor = member.isMentor()
    const shown = tabs.filter(({ id, isMentors }) => !isMentors || (isMentor && hasContent[id]))
    const overview = {
      member,
      tabs,
      hasContent,
      onShow: (id: string) => (tab.value = id),
      onPreviewLoaded: (id: string, hasSome: boolean) => (hasContent[id] = hasSome),
    }
    const iUserId = readText(member.iUserId)
    return [
      ...(isMentor ? [{ id: 'overview', label: 'Overview', component: Overview, props: overview } as const] : []),
      ...shown.map(({ id, label, component }) => ({ id, label, component, props: { iUserId } })),
      {
        id: 'activity',
        label: 'Activity',
        component: Activity,
        props: { iUserId, isMine: member.isOwner(), box },
      },
    ]
  }
  return { tab, tabs: computed(getTabs) }
}
