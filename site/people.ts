import type { SitePart } from './site.ts'

const people: SitePart = () => ({ requests: {} })

export default people
