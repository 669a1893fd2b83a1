import { definePackage } from '@/global/screens'
import detail from './detail/screens'
import planner from './planner/screens'

export default definePackage({ name: 'goal', screens: [...planner, ...detail] })
