import type { Screen } from '@/global/screens'

export default [] satisfies Screen[] as Screen[]
