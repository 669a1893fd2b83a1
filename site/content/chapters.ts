import { dayFromNow, formatDay } from './days.ts'
import { journalOf } from './journal.ts'
import { forSampleMember, perMember } from './per-site.ts'

export interface SiteChapter {
  id: number
  title: string
  /** The number of the chapter, or 0 for the introduction. */
  number: number
  teaser: string
  body: string
  question: string
  /** The id of the journal entry with the member's answer. */
  entry: number | undefined
}

const ANSWERED = 'What is the smallest thing that would still count?'

/** How many chapters members can read so far, including the introduction. */
export const OPEN_CHAPTERS = 4

const texts: Omit<SiteChapter, 'id' | 'number' | 'entry'>[] = [
  {
    title: 'Before you begin',
    teaser: '',
    body: `<p>Welcome. For the next twelve weeks you’ll get a chapter a week. Each takes about ten minutes to read and a good deal longer to live with.</p>
<p>There’s no test and no certificate. There’s one question at the end of each chapter, and a journal that nobody but you can read. People who write their answers down tell us that the course begins there.</p>
<ul><li>Read when you’re awake, not when you’re finished.</li><li>If you miss a week, go on with the next.</li><li>Tell one person what you’re doing.</li></ul>`,
    question: '',
  },
  {
    title: 'What you want, and what you say you want',
    teaser: '',
    body: `<p>Most of us carry two lists. One is for others: the promotion, the half marathon, the clean kitchen. The other is shorter, and we seldom look at it, because it asks for more.</p>
<p>This week you needn’t change anything. Just notice which list you’re working on. A simple sign is how you talk about it. “I should” comes from the first list. “I’d love to” comes from the second.</p>
<h3>An experiment</h3>
<ol><li>Write down five things that you’re busy with.</li><li>Beside each, write who would notice if you stopped.</li><li>Look at those where the answer is “only me”. That’s where it gets interesting.</li></ol>
<p><img src="/picture/two-lists.svg" width="800" height="500" alt="Two lists on a table" /></p>
<p>Some people find that the two lists are nearly the same. Be happy and go for a walk. For all others there’s a question below, and <a href="#/app/goal/journals">your journal</a> has room for the answer.</p>`,
    question: 'What would you work on if nobody ever found out about it?',
  },
  {
    title: 'The size of a step',
    teaser: '',
    body: `<p>A step is too large if you need a good day for it. Good days are rare, and they’re too good to spend on steps.</p>
<p>Take the goal that you’ve found last week and cut it in half. Then cut the half in half. Go on until you have to laugh. What’s left is your step for Monday.</p>
<blockquote>I wanted to write a book. On Monday I sharpened a pencil.</blockquote>
<p>It sounds like a joke, but the pencil lay there on Tuesday.</p>`,
    question: ANSWERED,
  },
  {
    title: 'Friends, witnesses &amp; the others',
    teaser: '',
    body: `<p>There are people who help you, people who watch you, and people who’d rather that you stayed as you are. You may love all three kinds. You should only tell two of them about your plans.</p>
<p>A witness does very little. They know what you want to do, and they ask on Fridays. That’s all, and it doubles your chances.</p>`,
    question: 'Who could ask you on Fridays?',
  },
  {
    title: 'The week in which nothing works',
    teaser:
      '<p>It will come, and it will come soon. In this chapter we get ready for it while the sun is still out.</p>',
    body: '',
    question: '',
  },
  {
    title: 'Half-time, and a party for what you have left undone so far',
    teaser: '<p>What you no longer do says as much about you as what you’ve <b>begun</b>.</p>',
    body: '',
    question: '',
  },
  ...['Money', 'Rest', 'Courage', 'Asking for help', 'Habits that stay', 'The long way home', 'And now?'].map(
    title => ({
      title,
      teaser: `<p>“${title}” opens when you get there.</p>`,
      body: '',
      question: '',
    }),
  ),
]

/** The chapters of the weekly course, with the member's answers. */
export const chaptersOf = perMember((site): SiteChapter[] => {
  const answers = forSampleMember(site, [
    {
      id: site.newId(),
      type: 'self_examination' as const,
      title: ANSWERED,
      description: 'To untie the boat. I could tie it up again at once.',
      creation_date: formatDay(dayFromNow(-200)),
    },
  ])
  journalOf(site).push(...answers)
  return texts.map((text, number) => ({
    ...text,
    id: 950 + number,
    number,
    entry: answers.find(({ title }) => title === text.question)?.id,
  }))
})
