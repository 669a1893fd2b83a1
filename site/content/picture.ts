/** Draws a small landscape whose colours follow from its name, so that no picture has to be kept. */
export function drawPicture(name: string): string {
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
