import type { SitePart } from './site.ts'

const goal: SitePart = () => ({ requests: {} })

export default goal
