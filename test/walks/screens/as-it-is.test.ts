import { openEveryScreen } from './open-every-screen.ts'

openEveryScreen('as it is')
