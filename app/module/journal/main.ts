import { definePackage } from '@/global/screens'
import checkpoints from './checkpoints/screens'
import examination from './examination/screens'
import rituals from './rituals/screens'
import journal from './screens'

export default definePackage({ name: 'journal', screens: [...rituals, ...checkpoints, ...examination, ...journal] })
