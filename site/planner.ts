import type { SitePart } from './site.ts'

const planner: SitePart = () => ({ requests: {} })

export default planner
