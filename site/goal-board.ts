import { daysAgo } from './content/days.ts'
import { page, type SitePart } from './site.ts'

const board: SitePart = () => {
  const posts = [
    'A house by the sea',
    'The finish line',
    '',
    'Lisbon in May',
    'A table for twelve friends and their children',
  ].map((title, i) => ({
    id: 300 - i,
    photo: `/picture/board-${i}.svg`,
    title,
    description: i % 2 ? 'I want to hear the waves when I wake up, and to have room for everybody who comes by.' : '',
    iTimeStamp: daysAgo(i * 9 + 1),
  }))
  return { requests: { 'goal/boardFetch': ({ data }) => page(posts, data.iPage, data.iLimit) } }
}

export default board
