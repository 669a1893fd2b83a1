import { addJournalEntry } from '../../content/journal.ts'
import { forSampleMember } from '../../content/per-site.ts'
import { drop, requireItem, type SitePart, toMarkup } from '../../site.ts'

const roadmap = [
  ['meditation', 'A quiet flat, and a friend who calls just to ask how I am'],
  ['affirmations', 'I finish what I begin.'],
  [
    'affirmations',
    'I have time for what matters to me, and I take it, even on the days on which everybody wants something',
  ],
  ['action', 'Run three times'],
  ['action', 'Ask Tomás &amp; Léa for a date <3'],
  ['Energize', 'Two songs, loud'],
] as const

const questions = [
  'What went well this week?',
  'What would I do another way, and what did I learn from it about myself and the people around me?',
  'Whom do I want to thank?',
].map((title, i) => ({ id: i + 1, title }))

const ideas = [
  'I am calm &amp; I stay calm.',
  'I am allowed to say no.',
  'Each day I come a little closer to where I want to be.',
  'I don’t compare my first chapter with somebody else’s twentieth, and I don’t have to be ready in order to begin.',
]

const rituals: SitePart = site => {
  const entries = forSampleMember(
    site,
    roadmap.map(([type, description]) => ({ personalroadmap_id: site.newId(), type, description })),
  )
  let answers = forSampleMember(site, [
    { personalcheckpoint_id: site.newId(), personalcheckpointquestion_id: '1', description: 'I ran 8 km in the rain.' },
  ])

  const withEntry = requireItem(({ iEntryId }) => entries.find(entry => entry.personalroadmap_id === Number(iEntryId)))
  const withAnswer = requireItem(({ iEntryId }) =>
    answers.find(entry => entry.personalcheckpoint_id === Number(iEntryId)),
  )

  return {
    requests: {
      'goal/getPersonalRoadmaps': () => entries,
      'goal/saveRoadmap': ({ data: { iId, sType: type, sDescription: description } }) => {
        let entry = entries.find(({ personalroadmap_id }) => personalroadmap_id === iId)
        if (!entry) entries.unshift((entry = { personalroadmap_id: site.newId(), type, description }))
        return { data: Object.assign(entry, { description }) }
      },
      'goal/deletePersonalRoadmap': withEntry(entry => {
        drop(entries, entry)
        return { id: entry.personalroadmap_id }
      }),
      'goal/getAffirmationIdeas': () => ideas.map(title => ({ title })),

      'goal/getPersonalCheckpointQuestion': () => questions,
      'goal/getPersonalcheckpoints': () => answers,
      'goal/saveCheckpoint': ({ data: { iId, question_id, sDescription: description } }) => {
        let answer = answers.find(({ personalcheckpoint_id }) => personalcheckpoint_id === iId)
        answer ??= {
          personalcheckpoint_id: site.newId(),
          personalcheckpointquestion_id: String(question_id),
          description,
        }
        answers = [answer, ...answers.filter(other => other !== answer)]
        return { data: Object.assign(answer, { description }) }
      },
      'goal/deletePersonalCheckpoint': withAnswer(answer => {
        drop(answers, answer)
        return { id: answer.personalcheckpoint_id }
      }),
      // A Check Point is a set of questions that members ask themselves from time to time. This creates a journal entry
      // for it, and another one for each question that they have answered.
      'goal/saveToJournal': () => {
        const { id: within } = addJournalEntry(site, {
          type: 'goal_personal_checkpoint',
          title: 'Check Point',
          description: '',
        })
        for (const { id, title } of questions) {
          const own = answers.filter(answer => answer.personalcheckpointquestion_id === String(id))
          const description = own.map(answer => `<p>${toMarkup(answer.description)}</p>`).join('')
          if (own.length) addJournalEntry(site, { type: 'journal', title, description, within })
        }
        answers = []
      },
    },
  }
}

export default rituals
