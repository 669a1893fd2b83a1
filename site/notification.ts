import type { SitePart } from './site.ts'

const notification: SitePart = () => ({ requests: {} })

export default notification
