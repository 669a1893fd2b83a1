import { expect, it } from 'vitest'
import { Task } from './task'

it.each([
  [{ is_completed: 1, iAdopt: 1, iCheckUndo: 1, iAllowUndo: 1 }, 'locked'],
  [{ is_completed: '1', iAdopt: '5', iCheckUndo: '1', iAllowUndo: '' }, 'springBack'],
  [{ is_completed: 1, iAdopt: 1, iCheckUndo: 1, iAllowUndo: '0' }, 'springBack'],
  [{ is_completed: '0', iAdopt: 1, iCheckUndo: 1, iAllowUndo: 1 }, 'complete'],
  [{ is_completed: '' }, 'complete'],
  [{ is_completed: 1, iAdopt: 1, iCheckUndo: '0', iAllowUndo: 1 }, 'undo'],
  [{ is_completed: 1, iCheckUndo: 1, iAllowUndo: 1 }, 'undo'],
])('%o: %s', (flags, swipe) => expect(Task.from(flags).getSwipeEffect()).toBe(swipe))
