import { toMarkup } from '../site.ts'

const faces = [
  'grin',
  'laugh',
  'wink',
  'cool',
  'sleepy',
  'hearts',
  'party',
  'strong',
  'sun',
  'coffee',
  'runner',
  'star',
]

export const emoticons = faces.map(name => ({ title: name, text: `:${name}:`, image: `/picture/emoticon-${name}.svg` }))

/** Converts a post as it was typed to the site's HTML, in which mentions are links and emoticons are images. */
export function toPostMarkup(text: unknown): string {
  const html = toMarkup(text)
    .replaceAll('<br />', '<br />\n')
    .replaceAll('"', '&quot;')
    .replace(/\[x=(\w+)@(\d+)\](.*?)\[\/x\]/g, `<a href="#" ng-url="#/app/$1/$2" class="mention">$3</a>`)
    .replace(/#([\p{L}\d]+)/gu, (all, tag, at, whole) =>
      whole[at - 1] === '"' || whole[at - 1] === '&'
        ? all
        : `<a href="#" ng-click="filterHashTag('${tag}')">${all}</a>`,
    )
  return emoticons.reduce(
    (post, { text, title, image }) =>
      post.replaceAll(text, `<img class='emojioneemoji' src='${image}' alt='${title}'/>`),
    html,
  )
}
