import { testEveryScreen } from './test-every-screen.ts'

testEveryScreen('as it is')
