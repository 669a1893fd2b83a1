/** The profile texts of some sample members, by their ids. The others have empty profiles. */
export const profiles: Record<number, Record<string, unknown>> = {
  1: {
    company: 'Teacher, beginner on the water',
    about_me: 'Three goals at a time, no more.\nI write down what I did, not what I wanted to do.',
    website: 'joanareis.example',
    birthdate2: 'May 14',
  },
  2: {
    company: 'Nurse &amp; runner',
    about_me: 'Ten kilometres is the plan <3 and the sea is the reward.',
    twitter: '@anaprado',
    birthdate2: 'March 2',
  },
  6: {
    about_me: 'Running coach in Oslo. From the sofa to your first start line, one easy week at a time.',
    website: 'https://ingridruns.example/',
    facebook: 'ingridruns',
    instagram: 'https://www.instagram.com/ingridruns',
    birthdate2: 'October 30',
  },
  11: {
    company:
      'Founder of the Northern Valleys Early Morning Society, author of four books about patience, and grandmother of seven',
    about_me: 'I answer every letter.',
    website: 'https://www.the-early-morning-society-of-the-northern-valleys.example/about/wilhelmina',
    twitter: 'wilhelmina',
  },
}

interface Mentor {
  sMentorType: string
  sCoverUrl: string
  sOverview: string
}

export const mentors: Record<number, Mentor> = {
  6: {
    sMentorType: 'Health &amp; Fitness Mentor',
    sCoverUrl: '/picture/cover-fjord.svg',
    sOverview:
      '<p>I started running at 34, with two small children and no breath. Eleven marathons later I help people who think that they are no runners. We begin with walking, we keep a day of rest, and nobody is ever left behind.</p>' +
      '<p>Write to me before your first race, or read <a href="https://ingridruns.example/first">how others began</a>. I answer on Sundays.</p>',
  },
  11: { sMentorType: 'Mentor', sCoverUrl: '', sOverview: 'Patience &amp; porridge.' },
}

/** The ids of the members who hide their profile. */
export const hidden = new Set([14])
