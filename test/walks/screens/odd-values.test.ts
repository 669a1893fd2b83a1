import { withOddValues } from './odd-values.ts'
import { testEveryScreen } from './test-every-screen.ts'

testEveryScreen('with odd values in every reply', { change: withOddValues })
