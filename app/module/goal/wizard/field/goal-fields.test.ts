import { createApp, h } from 'vue'
import { expect, it, vi } from 'vitest'
import * as state from '@/global/device/state'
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

it('closes the keyboard at a tap on its key "Done" after the title, as it covers the button that saves the goal', () => {
  const closeKeyboard = vi.spyOn(state, 'closeKeyboard')
  const form = new GoalFields(false)
  const host = document.createElement('div')
  createApp(GoalFieldsView, { form, modelValue: form.goals[0] }).mount(host)
  host.querySelector('input')!.dispatchEvent(new KeyboardEvent('keypress', { key: 'Enter' }))
  expect(closeKeyboard).toHaveBeenCalledOnce()
})
