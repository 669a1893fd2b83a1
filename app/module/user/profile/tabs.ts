import { computed, reactive, ref } from 'vue'
import { readText } from '@/global/request/values'
import type { Tab } from '@/global/ui/page/tab-panels.vue'
import Activity from './post/activity.vue'
import type { Profile } from './profile'
import Overview from './about/overview.vue'
import { getProfileParts, type ProfileTab } from './parts'

/** The tabs of a profile: what packages add, and the member's activity. A mentor's profile opens with an overview. */
export function useProfileTabs(member: Profile) {
  const chosen = ref<string>()
  /** Whether a package's tab has something to show, by the tab's id. The overview finds that out. */
  const hasContent: Record<string, boolean> = reactive({})
  const tab = computed({
    get: () => chosen.value ?? (member.isMentor() ? 'overview' : 'activity'),
    set: id => (chosen.value = id),
  })
  const isShown = ({ id, isMentors }: ProfileTab) => !isMentors || (member.isMentor() && hasContent[id])

  const tabs = computed((): Tab[] => {
    const { tabs: packageTabs = [], box } = getProfileParts() ?? {}
    const iUserId = readText(member.iUserId)
    const overview: Tab = {
      id: 'overview',
      label: 'Overview',
      component: Overview,
      props: {
        member,
        tabs: packageTabs,
        hasContent,
        onShow: (id: string) => (tab.value = id),
        onPreviewLoaded: (id: string, hasSome: boolean) => (hasContent[id] = hasSome),
      },
    }
    const activity: Tab = {
      id: 'activity',
      label: 'Activity',
      component: Activity,
      props: { iUserId, isMine: member.isOwner(), box },
    }
    const shown = packageTabs
      .filter(isShown)
      .map(({ id, label, component }) => ({ id, label, component, props: { iUserId } }))
    return member.isMentor() ? [overview, ...shown, activity] : [...shown, activity]
  })
  return { tab, tabs }
}
