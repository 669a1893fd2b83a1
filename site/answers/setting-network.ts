import { forSampleMember } from '../content/per-site.ts'
import { getPage, isFound, requireItem, type SitePart } from '../site.ts'

const names = [
  'Runners of the North',
  'Early Risers',
  'Writers &amp; Readers',
  'Parents who study while their children sleep, work or play in the next room',
  'Small Gardens',
]

const settingNetwork: SitePart = site => {
  const joined = forSampleMember(site, [2])
  const networks = names.map((sTitle, i) => ({
    iNetworkId: i + 1,
    sTitle,
    iMemberCount: [5, 1, 412, 0, 38][i]!,
    bIsMember: joined.includes(i),
  }))
  const withNetwork = requireItem(({ iNetworkId }) => networks.find(row => row.iNetworkId === Number(iNetworkId)))
  const createMembershipHandler = (bIsMember: boolean) =>
    withNetwork(row => void Object.assign(row, { bIsMember, iMemberCount: row.iMemberCount + (bIsMember ? 1 : -1) }))

  return {
    requests: {
      'network/fetch': ({ data }) =>
        getPage(
          networks.filter(({ sTitle }) => isFound(data.sSearch, sTitle)),
          data.iPage,
          data.iLimit,
        ),
      'network/join_network': createMembershipHandler(true),
      'network/leave_network': createMembershipHandler(false),
    },
  }
}

export default settingNetwork
