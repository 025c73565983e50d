const [startHz, endHz, glideSeconds] = [840, 620, 0.14]
const [startGain, endGain, fadeSeconds] = [0.08, 0.001, 0.45]

/** Silent where the device has no sound, and before the first press, when browsers allow none. */
export function playArrivalTone(): void {
  try {
    const audio = new AudioContext()
    const tone = audio.createOscillator()
    const volume = audio.createGain()
    const now = audio.currentTime
    tone.type = 'sine'
    tone.frequency.setValueAtTime(startHz, now)
    tone.frequency.exponentialRampToValueAtTime(endHz, now + glideSeconds)
    volume.gain.setValueAtTime(startGain, now)
    volume.gain.exponentialRampToValueAtTime(endGain, now + fadeSeconds)
    tone.connect(volume).connect(audio.destination)
    tone.onended = () => void audio.close()
    tone.start(now)
    tone.stop(now + fadeSeconds)
  } catch {
    // A device without sound.
  }
}
