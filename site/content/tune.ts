const RATE = 8000
const SCALE = [262, 294, 330, 392, 440, 523, 587, 659]

/** Creates a playable song as a WAV file of 20 to 40 seconds. The tune depends on the number. */
export function createTune(number: number): Uint8Array {
  const length = RATE * (20 + ((number * 7) % 20))
  const data = new DataView(new ArrayBuffer(44 + length * 2))
  const writeText = (at: number, text: string) =>
    [...text].forEach((letter, i) => data.setUint8(at + i, letter.charCodeAt(0)))
  writeText(0, 'RIFF')
  data.setUint32(4, 36 + length * 2, true)
  writeText(8, 'WAVEfmt ')
  data.setUint32(16, 16, true)
  data.setUint16(20, 1, true)
  data.setUint16(22, 1, true)
  data.setUint32(24, RATE, true)
  data.setUint32(28, RATE * 2, true)
  data.setUint16(32, 2, true)
  data.setUint16(34, 16, true)
  writeText(36, 'data')
  data.setUint32(40, length * 2, true)

  const beat = RATE * (0.25 + (number % 4) * 0.05)
  for (let i = 0; i < length; i++) {
    const note = Math.floor(i / beat)
    const pitch = SCALE[(note * ((number % 5) + 1) + Math.floor(note / 8)) % SCALE.length]!
    const fading = 1 - (i % beat) / beat
    data.setInt16(44 + i * 2, 6000 * fading * Math.sin((2 * Math.PI * pitch * i) / RATE), true)
  }
  return new Uint8Array(data.buffer)
}
