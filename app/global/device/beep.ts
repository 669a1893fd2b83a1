/** Plays short tones. They are generated, so that no sound file has to be loaded. */
export function playBeep(times: number): void {
  if (times < 1) return
  const audio = new AudioContext()
  for (let i = 0; i < times; i++) {
    const tone = audio.createOscillator()
    const volume = audio.createGain()
    const start = audio.currentTime + i * 0.3
    volume.gain.setValueAtTime(0.2, start)
    volume.gain.exponentialRampToValueAtTime(0.001, start + 0.2)
    tone.frequency.value = 880
    tone.connect(volume).connect(audio.destination)
    tone.start(start)
    tone.stop(start + 0.2)
    if (i === times - 1) tone.onended = () => void audio.close()
  }
}
