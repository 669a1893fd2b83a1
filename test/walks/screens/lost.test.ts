import { testEveryScreen } from './test-every-screen.ts'

testEveryScreen('with every reply lost', 'lose')
