import { testEveryScreen } from './test-every-screen.ts'

testEveryScreen('with every request refused', 'refuse')
