import { expect, it } from 'vitest'
import { addPackage, router } from '@/global/navigation/router'
import goal from './main'

addPackage(goal)

// Goal ids stand where other screens have a fixed word, and a picture's address has slashes of its own.
it.each(goal.screens!)('$path opens $name', ({ name, path }) => {
  const params: Record<string, string> = {}
  const address = path.replace(/:(\w+)(?:\((.+?)\))?/g, (_, param, pattern) => {
    params[param] = pattern === '.*' ? 'file:///data/cache/1.jpg' : '7'
    return params[param]
  })
  expect(router.resolve('/app' + address)).toMatchObject({ name: 'app.' + name, params })
})
