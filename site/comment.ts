import type { SitePart } from './site.ts'

const comment: SitePart = () => ({ requests: {} })

export default comment
