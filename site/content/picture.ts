type Random = (most: number) => number
type Scene = (random: Random, width: number, height: number) => string

const colour = (hue: number, saturation: number, light: number) => `hsl(${hue % 360} ${saturation}% ${light}%)`
const drawMany = (count: number, draw: (i: number) => string) =>
  Array.from({ length: count }, (_, i) => draw(i)).join('')

const sea: Scene = (random, width, height) => {
  const [x, y] = [width * 0.15 + random(width / 2), height * 0.66]
  return `<path d="M0 ${height * 0.6}H${width}V${height}H0z" fill="${colour(195 + random(20), 45, 42)}"/>
${drawMany(9, i => `<path d="M${random(width)} ${height * (0.63 + i * i * 0.004)}h${20 + i * 9}" stroke="#fff" stroke-opacity=".35"/>`)}
<path d="M${x} ${y}h60l-14 14h-34z" fill="${colour(random(40), 45, 38)}"/><path d="M${x + 28} ${y - 4}v-62l30 58z" fill="#fffaf0"/>`
}

const wood: Scene = (random, width, height) =>
  drawMany(3, row => {
    const fill = colour(130 + row * 12, 26, 46 - row * 11)
    const y = height * (0.7 + row * 0.15)
    const trees = drawMany(9, i => {
      const size = 34 + row * 20 + random(16)
      return `M${(i * width) / 8 + random(24) - 12} ${y - size * 1.6}l${size / 2} ${size * 1.6}h-${size}z`
    })
    return `<path d="${trees}M0 ${y - 1}H${width}V${height}H0z" fill="${fill}"/>`
  })

const town: Scene = (random, width, height) =>
  drawMany(8, i => {
    const [x, top] = [(i * width) / 8, height * (0.35 + random(35) / 100)]
    const house = `<path d="M${x} ${top}h${width / 8 + 1}V${height}H${x}z" fill="${colour(10 + random(40), 30, 44 + random(24))}"/>`
    const drawWindow = (n: number) =>
      `<path d="M${x + 8 + (n % 2) * 18} ${top + 12 + (n >> 1) * 20}h9v11h-9z" fill="#fff3c4" fill-opacity="${0.3 + random(0.7)}"/>`
    return house + drawMany(12, drawWindow)
  })

const field: Scene = (random, width, height) => {
  const flowers = random(360)
  const drawFlower = (i: number) =>
    `<circle cx="${random(width)}" cy="${height * (0.66 + i / 140)}" r="${2 + i / 7}" fill="${colour(flowers + random(50), 80, 72)}"/>`
  return `<path d="M0 ${height * 0.62}q${width / 2} -${random(60)} ${width} 0V${height}H0z" fill="${colour(95, 36, 48)}"/>${drawMany(46, drawFlower)}`
}

const hills: Scene = (random, width, height) => {
  const peak = 40 + random(90)
  return `<path d="M0 ${height}V170L${peak} 100l70 70 60-50 ${width - peak - 130} 80V${height}z" fill="${colour(random(360), 28, 38)}"/>`
}

const scenes: Record<string, Scene> = { sea, wood, town, field }

/** Draws an emoji as an object on a table in front of a wall. */
const drawThing = (sign: string, random: Random): string => {
  const hue = random(360)
  return `<svg xmlns="http://www.w3.org/2000/svg" width="320" height="240" viewBox="0 0 320 240">
<rect width="320" height="240" fill="${colour(hue, 45, 86)}"/>
<path d="M0 178H320V240H0z" fill="${colour(hue + 30, 35, 72)}"/>
<ellipse cx="160" cy="196" rx="${76 + random(14)}" ry="9" fill-opacity=".14"/>
<text x="160" y="188" font-size="${112 + random(24)}" text-anchor="middle">${sign}</text>
</svg>`
}
/** The colours of the sky, as hues of its top and bottom: at noon, in the morning, in the evening, and on a hazy day. */
const skies = [
  [205, 215],
  [200, 35],
  [265, 20],
  [185, 60],
]

/**
 * Draws a sample picture as SVG, so that the project needs no image files. The name sets the colours and what the picture
 * shows: "sea-12" is a sea, "emoji-🌱" an emoji, "thing-🧺" an object on a table, and most other names are hills. Names that
 * contain "tall" give a picture in portrait format.
 */
export function drawPicture(name: string): string {
  if (name.startsWith('emoticon-')) return drawFace(name.length)
  const [, emoji] = /^emoji-([^<&]+)/.exec(name) ?? []
  if (emoji)
    return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32"><text x="16" y="26" font-size="26" text-anchor="middle">${emoji}</text></svg>`
  let seed = 7
  for (const letter of name) seed = (seed * 31 + letter.charCodeAt(0)) % 9973
  const random = (most: number) => ((seed = (seed * 1103 + 12_345) % 65_521) / 65_521) * most
  const [, thing] = /^thing-([^-<&]+)/.exec(name) ?? []
  if (thing) return drawThing(thing, random)
  const [width, height] = name.includes('tall') ? [360, 480] : [320, 240]
  const scene = scenes[name.split('-')[0]!] ?? hills
  const hue = (seed * 47) % 360
  const [top, bottom] = scene === hills ? [hue, hue + 40] : skies[seed % skies.length]!
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="${colour(top!, 70, 78)}"/><stop offset="1" stop-color="${colour(bottom!, 75, 72)}"/></linearGradient>
<rect width="${width}" height="${height}" fill="url(#sky)"/>
<circle cx="${200 + random(80)}" cy="${50 + random(30)}" r="24" fill="#fff6e0"/>
${scene(random, width, height)}
</svg>`
}

/** Draws a map of some streets by a river, with a marker in the middle. */
export const drawMap =
  (): string => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180" preserveAspectRatio="xMidYMid slice">
<rect width="320" height="180" fill="#eef0ea"/>
<path d="M0 130q80-40 160 0t160-10v60H0z" fill="#b9dcea"/>
<rect x="200" y="20" width="80" height="50" rx="6" fill="#cfe6c8"/>
<path d="M0 40h320M0 90h320M60 0v120M150 0v115M190 0v115" stroke="#fff" stroke-width="7" fill="none"/>
<path d="M160 90c-10-14-14-19-14-26a14 14 0 0 1 28 0c0 7-4 12-14 26z" fill="#c81e3a"/>
<circle cx="160" cy="64" r="5" fill="#fff"/>
</svg>`

const drawFace = (mood: number): string => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24">
<circle cx="12" cy="12" r="11" fill="hsl(${30 + mood * 2} 95% 62%)"/>
<circle cx="8" cy="9.5" r="1.5"/><circle cx="16" cy="9.5" r="1.5"/>
<path d="M7 14q5 ${(mood % 6) + 2} 10 0" stroke="#000" stroke-width="1.5" fill="none"/>
</svg>`
