// A summary has two readers: the client's card, and the agent alone.
import { trainingMarker } from '../texts/trainingMarker'

/** Where the training begins when the model forgot the marker. */
const trainingHeadings = ['## 📊', '## 🛠️', '## ✅', '## 🔧', '## ❓', '## 🎯 Jedna rzecz']

const noteHeading = /^(?:[^\p{L}\p{N}]*(?:📋|👤|🎯|🌡|🧭|📌)|#+ *⚠)/mu

/**
 * A model that refuses keeps none of the headings. Their emoji stand there in every language; but many a refusal opens
 * with "⚠️" too.
 */
export function isNoteForCard(text: string): boolean {
  return noteHeading.test(text)
}

export function splitSummaryAtTraining(text: string, marker = trainingMarker): { karta: string; trening: string } {
  const markerAt = text.indexOf(marker)
  if (markerAt >= 0)
    return { karta: text.slice(0, markerAt).trim(), trening: text.slice(markerAt + marker.length).trim() }
  const found = trainingHeadings.map((heading) => text.indexOf(heading)).filter((at) => at >= 0)
  const start = found.length > 0 ? Math.min(...found) : text.length
  return { karta: text.slice(0, start).trim(), trening: text.slice(start).trim() }
}

export function numberedNotes(notes: readonly string[]): string {
  return notes.map((note, place) => `[Część ${place + 1}/${notes.length}]\n${note}`).join('\n\n')
}

const endingLength = 3000
const headingsLength = 100

/** For the reading of dates and arrangements: most of them stand at the end of a talk. */
export function calendarTextForSummary(talk: string, notes: readonly string[], limit = 12_000): string {
  const transcript = talk.trim()
  if (notes.length === 0 || transcript.length <= limit) return transcript.slice(0, limit)
  const ending = transcript.slice(-endingLength)
  const summed = numberedNotes(notes).slice(0, limit - ending.length - headingsLength)
  return `NOTATKI Z CAŁEJ ROZMOWY:\n${summed}\n\nKOŃCÓWKA ROZMOWY (dosłownie):\n${ending}`
}
