import { flagOutline, peopleOutline } from 'ionicons/icons'
import type { Help } from '../help/help'

const title = 'Some helpful hints before you get started...'
const button = 'Got it, thanks!'

export const goalHelp: Help = {
  icon: flagOutline,
  title,
  text: 'Goals, milestones, and tasks - oh my! Defining each of these will help you along the way to achieving success...',
  more: "Please note that it's definitely best to take the time and to fill everything out. It will only help you in the long run. Now let's start setting up your first goal!",
  button,
}

export const teamHelp: Help = {
  icon: peopleOutline,
  title,
  text: 'The road map says what your team stands for, which questions you ask each other on the way, and how you will know that you have arrived.',
  more: 'Skip what you are not sure of yet. Your team is created at the last step, once you have invited somebody.',
  button,
}
