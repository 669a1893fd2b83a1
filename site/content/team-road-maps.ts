import { emoticons } from './talk.ts'

const createSection = (description: string) => ({ description })

const film = '<iframe width=500 height=360 src="https://player.vimeo.com/video/76979871"></iframe>'

/** The pictures, films, sounds and pages that leaders add to the road map of a team. */
export const documents = [
  { id: 601, title: 'Warming up in ten steps', sPhotoUrl: '/picture/field-2.svg' },
  {
    id: 602,
    title: 'Winter schedule &amp; holidays',
    sEmbed: `<h3>Winter schedule</h3><p>Tuesdays and Thursdays at 6:30, by the boathouse. ${emoticons[4]!.title}</p><p><img src="/picture/wood-5.svg"></p>`,
  },
  {
    id: 603,
    title: 'Strength and stretching, by Priya Raman, with a table for each of the twelve weeks',
    sEmbed: '<iframe width=500 height=600 src="https://docs.google.com/gview?url=https://example.com/a.pdf"></iframe>',
    file: '/picture/table.svg',
  },
  { id: 604, title: 'Last summer: the film', sEmbed: film, sType: 'hype' },
  {
    id: 605,
    title: 'What is it <em>for</em>? / 2026',
    sEmbed: '<p>One page, to be pinned on the door.</p><p><img src="/picture/sea-tall.svg"></p>',
    file: '/picture/sea-tall.svg',
    sHref: 'https://example.com/documents/605?from=app&to=you',
  },
].map(document => ({ sType: '', sEmbed: '', sExtention: '', file: '', sPhotoUrl: '', sHref: '', ...document }))

const [warmUp, schedule, strength, lastSummer, page] = documents

/** A sample road map for each category of teams. */
export const teamRoadMaps = {
  business: {
    mission: createSection(
      '<p>A garden that feeds the school kitchen <b>one day a week</b>, and in which every class has a bed of its own.</p><ul><li>No poison</li><li>No lawn</li></ul>',
    ),
    okr: createSection('Two hundred kilos of vegetables until October.'),
    swot: createSection(''),
    vision: createSection('In ten years nobody remembers that there was a car park.'),
    core: createSection('Patience. And cake.'),
    custom: [
      { id: 1, title: 'Who has the key?', description: 'Priya, and the porter.' },
      { id: 2, title: 'Neighbours & friends', description: '' },
    ],
  },
  sports: {
    conditioning: [warmUp, strength],
    strengths: createSection('We come when it rains.'),
    inspiration: [],
    schedules: [schedule],
    notes: createSection('Don’t start too fast!'),
    hype: [lastSummer, page],
    custom: [{ id: 7, title: 'Shoes', description: 'Two pairs, worn in turns.' }],
  },
}
