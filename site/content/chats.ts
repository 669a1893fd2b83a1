import { daysAgo, now } from './days.ts'
import { perSite } from './per-site.ts'

export interface SiteChatMessage {
  id: number
  from: number
  to: number
  /** HTML. */
  text: string
  time: number
  kind?: 'sticker' | 'file' | 'link' | 'video' | 'separator'
  /** JSON about the attachment. */
  data?: string
}

type Sketch = [from: 'me' | 'them', minutes: number, text: string, kind?: SiteChatMessage['kind'], data?: object]

const smile = '<img class="emojioneemoji" src="/picture/emoji-😄.svg">'
const toBase64 = (text: string) => Buffer.from(text).toString('base64')
const DAY = 1440

const early = [
  'Good morning! Are you coming to the lake on Saturday?',
  'Yes. I only have to find my shoes.',
  'Look under the stairs. They were there last time, and the time before.',
  'They were there &lt;3',
]

const withAna: Sketch[] = [
  ...Array.from({ length: 28 }, (_, i): Sketch => {
    const minutes = (60 - Math.floor(i / 4)) * DAY - (i % 4) * 2
    return [i % 2 ? 'me' : 'them', minutes, early[i % 4]!]
  }),
  ['them', 9 * DAY, 'That was the path that I meant.', 'file', [{ id: 1, name: 'By the lake.png', type: 'image/png' }]],
  ['me', 9 * DAY - 4, 'Flat, and in the shade. Perfect.'],
  [
    'them',
    3 * DAY,
    'The plan for beginners is here: https://example.com/plan',
    'link',
    {
      url: toBase64('https://example.com/plan?für=dich'),
      imageUrl: toBase64('/picture/wood-7.svg'),
      title: 'Ten kilometres in ten weeks &amp; not a day sooner',
    },
  ],
  ['me', DAY + 60, 'Ten weeks? I’ll be there in twelve.'],
  ['them', DAY + 58, '<img src="/picture/emoji-🐢.svg" width="96">', 'sticker'],
  ['them', DAY + 57, `Twelve is fine ${smile}`],
  ['them', 32, 'Are you up?'],
  ['them', 31, 'The sun is out, and the path is dry.'],
  ['them', 24, 'I’ll bring the coffee.'],
  ['me', 9, 'Give me ten minutes!'],
]

const talks: Record<number, Sketch[]> = {
  2: withAna,
  3: [
    ['me', 5 * DAY, 'Did you find the key?'],
    ['them', 5 * DAY - 50, 'In the other jacket. As always.'],
  ],
  11: [
    [
      'them',
      2 * DAY,
      'I wanted to ask you about the plan that you have adopted in spring, because my sister and I are thinking about doing it together in the new year.',
    ],
  ],
}

/** The chats replace these signs by pictures. */
export const emoticons: Record<string, string> = {
  ':D': '😀',
  '(love)': '😍',
  'B-)': '😎',
  ':-/': '🤔',
  '|-)': '😴',
  '(party)': '🎉',
  '(yes)': '👍',
  '(heart)': '❤️',
  '(coffee)': '☕',
  '(run)': '🏃',
}
const RUDE = /\bdamn\b/gi

function toChatMarkup(markup: string) {
  let text = markup.replace(RUDE, '****')
  for (const [typed, sign] of Object.entries(emoticons))
    text = text.replaceAll(typed, `<img class="emojioneemoji" src="/picture/emoji-${sign}.svg">`)
  return text
}

const presences = ['available', 'away', 'busy', 'invisible', 'offline']

/** The chat messages between any two members. All three kinds of chat share them. */
export const chatsOf = perSite(site => {
  let last = 500
  const messages = Object.entries(talks)
    .flatMap(([partner, sketches]) =>
      sketches.map(([by, minutes, text, kind, data]) => ({
        from: by === 'me' ? 1 : Number(partner),
        to: by === 'me' ? Number(partner) : 1,
        text,
        time: Math.floor(daysAgo(minutes / DAY)),
        kind,
        data: data && JSON.stringify(data),
      })),
    )
    .sort((a, b) => a.time - b.time)
    .map((message): SiteChatMessage => ({ id: ++last, ...message }))

  return {
    messages,
    /** The addresses of attached files. The app refers to a file by its number, starting at 1. */
    files: ['/picture/lake.svg', '/picture/sea-3.svg'],
    between: (a: number, b: unknown) =>
      messages.filter(({ from, to }) => (from === a && to === Number(b)) || (from === Number(b) && to === a)),
    write(message: Omit<SiteChatMessage, 'id' | 'time'>): SiteChatMessage {
      const written = { id: site.newId(), time: now(), ...message }
      if (!written.kind) written.text = toChatMarkup(written.text)
      messages.push(written)
      return written
    },
    /** The online status of each member, such as "away". */
    statuses: new Map(site.members.map(({ iUserId }) => [iUserId, presences[(iUserId + 4) % 5]!])),
    /** Returns the members that somebody can chat with. */
    partnersOf: (member: number) => site.members.filter(({ iUserId }) => iUserId !== member),
  }
})
