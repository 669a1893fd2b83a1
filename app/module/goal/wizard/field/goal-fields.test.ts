import { createApp, h } from 'vue'
import { expect, it, vi } from 'vitest'
import { GoalFields } from './goal-fields'
import GoalFieldsView from './goal-fields.vue'

const claimRestoredJpeg = vi.hoisted(() => vi.fn(async (_name: string) => undefined))
vi.mock('@/global/file/camera', () => ({ claimRestoredJpeg }))

it('knows for which goal of a team a photo was taken if the phone has ended the app meanwhile', () => {
  Element.prototype.scrollIntoView = () => {}
  const form = new GoalFields(true)
  form.addGoal()
  const draw = () => form.goals.map(modelValue => h(GoalFieldsView, { form, modelValue }))
  createApp(draw).mount(document.createElement('div'))
  expect(claimRestoredJpeg.mock.calls.flat()).toEqual(['goal 0', 'goal 1'])
})
