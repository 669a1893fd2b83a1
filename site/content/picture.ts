/** Draws a small landscape whose colours follow from its name, so that no picture has to be kept; or a face. */
export function drawPicture(name: string): string {
  if (name.startsWith('emoticon-')) return drawFace(name.length)
  let seed = 7
  for (const letter of name) seed = (seed * 31 + letter.charCodeAt(0)) % 9973
  const hue = (seed * 47) % 360
  const peak = 40 + (seed % 90)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 240">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${hue} 70% 78%)"/><stop offset="1" stop-color="hsl(${(hue + 40) % 360} 75% 62%)"/></linearGradient>
<rect width="320" height="240" fill="url(#sky)"/>
<circle cx="${200 + (seed % 80)}" cy="${50 + (seed % 30)}" r="24" fill="#fff6e0"/>
<path d="M0 240V170L${peak} 100l70 70 60-50 ${190 - peak} 80v40z" fill="hsl(${(hue + 200) % 360} 28% 38%)"/>
</svg>`
}

/** Some streets by a river, with a mark in the middle. */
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
