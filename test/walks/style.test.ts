import { exec } from 'node:child_process'
import { expect, it } from 'vitest'

it('passes the type check and lint', async () => {
  const faults = await new Promise(done =>
    exec('npm run --silent check', (error, out, log) => done(error && out + log)),
  )
  expect(faults).toBeNull()
})
