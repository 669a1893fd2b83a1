import { openEveryScreen } from './open-every-screen.ts'

openEveryScreen('with every reply lost', 'lose')
