const imageParagraph = (name: string, text = '') =>
  `<p><img src="/picture/${name}.svg" width="800" height="600" alt="${text}" /></p>`
const playerParagraph = (address: string) =>
  `<p><iframe width="560" height="315" src="${address}" frameborder="0" allowfullscreen></iframe></p>`

export interface ArticleText {
  id: number
  /** The author's id. */
  by: number
  topic: number
  title: string
  caption?: string
  body: string
  /** The article begins with a video player and has no cover picture. */
  isVideo?: true
}

/** The articles with a text of their own, newest first. `articles.ts` generates the others. */
export const articleTexts: ArticleText[] = [
  {
    id: 40,
    by: 6,
    topic: 101,
    title: 'The first ten minutes are the hardest',
    caption: 'What to do at seven in the evening, on the sofa',
    body: `<p>Most plans don’t fail on the road. They fail at seven in the evening, on the sofa, one shoe on.</p>
<p>I have coached people who think that they are no runners for eleven years now, and I have never met anybody who gave up in the middle of a run. They gave up before it. The rain was a little too loud, the day had been a little too long, and the sofa was there first.</p>
<p>So we no longer train legs in the first month. We train the ten minutes before.</p>
<h3>Make the first step too small to refuse</h3>
<p>“I run three times a week” is not a step. It’s a sentence about a person you would like to be. A step is something that your tired self can do without asking your ambitious self for permission. For example:</p>
<ul>
<li>Put your shoes beside the door in the morning, when it costs you nothing.</li>
<li>Change your clothes as soon as you come home, before you sit down. <b>Before</b> you sit down.</li>
<li>Walk to the corner. Only to the corner. If you want to turn back there, <a href="#/app/goal/insight/36">turn back</a>: the day still counts.</li>
</ul>
<p>Nobody believes me about the corner. Then they stand there, in the air that’s colder than they thought and better than they remembered, and eight times out of ten they go on. The other two times they go home, and have kept a promise all the same.</p>
${imageParagraph('corner', 'The corner, and behind it the road up to the lake')}
<h3>What the ten minutes feel like</h3>
<p>Your breath comes too fast and your knees have opinions. This is not a sign that you’re unfit. It’s what a body does while it moves from one state into another, and it does so in people with eleven marathons behind them as well. Around minute nine something gives way. From then on you’re simply somebody who is out for a run.</p>
<blockquote>I kept waiting for the day on which it would be easy to begin. It never came. What came was the day on which I no longer minded.</blockquote>
<p>Kofi wrote that to me after his first winter. He keeps the sentence on his fridge now, and I keep it here.</p>
<h3>A week that forgives you</h3>
<ol>
<li><b>Monday:</b> to the corner. More if you like.</li>
<li><b>Wednesday:</b> twenty minutes, half of them walking. Slow enough to tell somebody about your day.</li>
<li><b>Friday:</b> nothing, on purpose. <a href="#/app/goal/insight/39">Rest days</a> are when you get better.</li>
<li><b>Sunday:</b> the same as on Wednesday, but somewhere beautiful.</li>
</ol>
<p>If you miss one, don’t move it. Let it go, and take the next. People who try to catch up are tired by Thursday and gone by March.</p>
<p>Here is how we warm up before the first minute. It takes as long as the kettle does, so you can do it in your kitchen.</p>
${playerParagraph('https://www.youtube.com/embed/aqz-KE-bpKQ')}
<p>Write to me when you have stood at your corner. I answer on Sundays.</p>`,
  },
  {
    id: 39,
    by: 6,
    topic: 101,
    title: 'What rest days are for',
    body: `<p>You don’t get stronger while you train. You get weaker: that’s why the last hill is the hardest. You get stronger afterwards, in your sleep, over soup, on the day when nothing is in the plan.</p>
<p>Training asks a question. Rest is where your body answers it. Whoever asks all the time and never listens to an answer will sooner or later get one in the form of a sore tendon.</p>
<h3>How to rest when you’re bad at it</h3>
<ul>
<li>Write it down like everything else: “Friday: rest”. Then tick it off.</li>
<li>Move, but without a number. A walk is fine. A walk with a watch is training.</li>
<li>Eat a little more than you think you’ve earned.</li>
</ul>
<p>And if you wake up with heavy legs on a day that says “run”? Then your plan has a mistake in it, not you. Swap the days and go back to bed.</p>
${imageParagraph('hammock')}
<p>The best runner I know takes two days off each week. She’s seventy-one. “I’m not in a hurry,” she says. “I want to do this for another thirty years.”</p>`,
  },
  {
    id: 38,
    by: 11,
    topic: 103,
    title:
      'Patience is not waiting: what my grandmother’s orchard taught me about long goals, late frost and other people’s apples',
    caption: 'For everybody who planted something this spring',
    body: `<p>My grandmother planted an orchard when she was sixty-eight. The neighbours were kind about it. They did the sum in their heads, as one does, and then they said that it was a lovely spot for trees.</p>
<p>She lived to be ninety-four and ate her own apples for nineteen autumns. I think about that sum a good deal.</p>
<h3>Waiting is what you do at a bus stop</h3>
<p>When you wait, nothing depends on you. When you’re patient, a lot does. In the second year she cut off every single blossom, so that the trees would put their strength into their roots. I was seven, and thought it was the cruellest thing that I had ever seen. “They’ll have apples when they can carry them,” she said.</p>
<p>Most of the goals that people tell me about are in their second year. The first excitement is gone and there’s no fruit. That’s not the moment to judge the tree. It’s the moment to look after the roots:</p>
<ul>
<li>Do the small thing at the same time every day, also when it does nothing that you could see.</li>
<li>Say no to the early blossom: the prize that comes too soon, the second project, the applause.</li>
<li>Keep a record. Not of results, but of days on which you were there.</li>
</ul>
${imageParagraph('orchard', 'Three rows of young apple trees')}
<h3>There will be frost</h3>
<p>One night in May took the whole harvest of the ninth year. She put on her coat at four in the morning and walked along the rows with a torch, and then she came in and made pancakes, because we were all awake anyway.</p>
<p>I asked her, much later, what she had thought that night. She said: “That I had trees.”</p>
<p>I’ve had a few such nights since. A book that nobody wanted, a year of work for a law that wasn’t passed. I don’t make good pancakes. But I’ve tried to count the trees and not the apples, and it has carried me further than any plan.</p>
<h3>Don’t look over the fence</h3>
<p>There is always somebody whose apples are redder. They may have better soil. They may have started ten years ago. They may be buying them at the market and hanging them up at night. You can’t know, and it doesn’t matter, because you can’t eat them.</p>
<blockquote>Look over the fence to say good morning. For nothing else.</blockquote>
<p>Her trees are still there. They belong to a young couple now, who wrote to me last autumn to ask what kind they are. I didn’t know. I had only ever called them by the names that she gave them: the crooked one, the early one, the one for the birds.</p>`,
  },
  {
    id: 37,
    by: 2,
    topic: 102,
    title: 'How I asked for four days a week',
    body: `<p>I’m a nurse. I had a five-day week, two children and a plan to run ten kilometres, and in the middle of all that I had Thursday. Thursday was when everything fell down.</p>
<p>It took me four months to ask for it to go. The talk itself took eleven minutes. This is what I’d do again, and what I wouldn’t.</p>
<h3>Again</h3>
<ol>
<li><b>Find out what it costs them.</b> Not what it costs you: they can’t do anything about that. I wrote down who would be there on Thursdays, and asked those people first.</li>
<li><b>Ask for a trial.</b> Three months, with a date on which we’d look at it together. Nobody has to be brave for three months.</li>
<li><b>Say it in one sentence.</b> “I’d like to work four days a week from April, and I’ve got a plan for Thursdays.” Then I was quiet. It was the longest part.</li>
</ol>
<h3>Not again</h3>
<ul>
<li>Apologise. I said sorry three times before I had asked for anything.</li>
<li>Practise it on my husband at midnight.</li>
</ul>
<p>They said yes to the trial. That was two years ago, and nobody has ever mentioned the date on which we’d look at it together.</p>`,
  },
  {
    id: 36,
    by: 7,
    topic: 108,
    title: 'Turning back &amp; why it’s the bravest part of a walk',
    isVideo: true,
    body: `${playerParagraph('//player.vimeo.com/video/1084537')}
<p>We had been walking for five hours when the weather came over the ridge. The hut was forty minutes away. I could see it: a brown dot with a white flag.</p>
<p>We turned back.</p>
<p>Nobody writes songs about this. There’s no photograph of us with our arms in the air. There’s one of four wet people in a bus shelter, sharing the last of the cheese, and it’s the one that I’ve put on my wall.</p>
<p>Before you go, say aloud when you’ll turn around: at which hour, in which weather, with how much water left. Say it to somebody. On the mountain you’ll be a different person, one who has already come so far. That person isn’t good at sums.</p>
<p>It works for other things as well. I’ve written down when I’ll stop looking for a publisher, and when I’ll sell the boat. It’s not that I want to stop. It’s that I’d like to be the one who decides it.</p>`,
  },
  {
    id: 31,
    by: 6,
    topic: 3,
    title: 'What a quiet evening does for the next day',
    body: `<p>Most of us plan the morning and leave the evening to chance. Three small habits turn that around: <b>a fixed hour</b>, a page on paper, and a light that goes out before the telephone does. This is how they work together.</p>
<h3>A fixed hour</h3>
<p>Choose the hour at which the day is over. Not the hour at which you sleep: the one at which nothing new begins. Mine is nine. At nine the last load of washing has lost.</p>
<h3>A page on paper</h3>
<p>Three lines are enough:</p>
<ol><li>What was good?</li><li>What is still in my head?</li><li>What’s the first thing tomorrow?</li></ol>
<p>The second line is the one that lets you sleep. What’s on the page no longer needs you to hold it.</p>
<h3>A light that goes out</h3>
<p>Let the telephone sleep in the kitchen. It will be angry for three nights. On the fourth you’ll read eleven pages of a book and wonder who has been living your evenings.</p>
${imageParagraph('evening')}`,
  },
  {
    id: 34,
    by: 1,
    topic: 107,
    title: 'Learning to sail at forty-three',
    caption: 'Notes from a beginner',
    body: `<p>The children in the other boats are nine. They sail backwards for fun. I’ve just been hit on the head by the boom for the fourth time, and I’m having a wonderful day.</p>
<p>I had forgotten what it’s like to be bad at something. At work people ask me things and I know them. Here I ask a nine-year-old which rope it is, and she says “the red one” in a voice that I know from my own classroom.</p>
<p>What I’ve learned so far, apart from the ropes:</p>
<ul><li>The wind isn’t against you. It’s just wind.</li><li>Look where you want to go, not at what you’re afraid to hit.</li><li>Everybody capsizes. Do it early, in summer, with somebody near.</li></ul>
${imageParagraph('sail')}`,
  },
]

/** The questions that the generated articles answer, one a week. */
export const questions = [
  'What would you do with a free Tuesday?',
  'Whom haven’t you thanked yet?',
  'What are you good at that nobody pays you for?',
  'Which promise could you let go of?',
  'What did you love when you were ten?',
  'Where do you lose an hour every day?',
  'Who knows about your plan?',
  'What would be enough?',
]

export const createQuestionMarkup = (question: string) =>
  `<p><b>${question}</b></p>
<p>Take five minutes and a pencil. Write down the first answer, and then the one below it. The first is mostly what we’d like others to hear.</p>
<p>You can keep it for yourself, or tell us in the comments. Last week’s answers were a joy to read.</p>`
