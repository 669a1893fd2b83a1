import { spoil } from './odd-values.ts'
import { openEveryScreen } from './open-every-screen.ts'

openEveryScreen('with odd values in every reply', { change: spoil })
