import { openEveryScreen } from './open-every-screen.ts'

openEveryScreen('with every request refused', 'refuse')
