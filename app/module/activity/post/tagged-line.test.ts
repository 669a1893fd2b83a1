import { createApp } from 'vue'
import { expect, it } from 'vitest'
import { Post } from './post'
import TaggedLine from './tagged-line.vue'

it('links to a tagged group, and not to the member with the same id', () => {
  const place = document.createElement('div')
  const post = Post.from({ aTagFriends: [{ id: 9, type: 'group', title: 'Owls' }] })
  const app = createApp(TaggedLine, { post })
  app.mount(place)
  expect(place.querySelector('a')!.getAttribute('href')).toBe('#/app/group/9')
  app.unmount()
})
