// The model marks literal quotes with «…». What was not said like that is marked as a paraphrase.

interface CheckedQuotes {
  tekst: string
  potwierdzone: number
  niepotwierdzone: number
}

const shortQuote = 3
const wordsShare = 0.8
const wordsLookedAhead = 3

export function quoteWords(text: string): string[] {
  return text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}\s]/gu, ' ')
    .split(/\s+/)
    .filter(Boolean)
}

/** Transcripts have faults: a word may lie between two of the quote, and of a longer one some may be missing. */
export function quoteFoundInTranscript(quote: string, transcript: readonly string[]): boolean {
  const words = quoteWords(quote)
  if (words.length === 0) return true
  const needed = words.length <= shortQuote ? words.length : Math.ceil(wordsShare * words.length)

  return transcript.some((word, start) => {
    if (word !== words[0] && word !== words[1]) return false
    let [cursor, matches] = [start, 0]
    for (const wanted of words) {
      const ahead = transcript.slice(cursor, cursor + wordsLookedAhead).indexOf(wanted)
      if (ahead < 0) continue
      matches++
      cursor += ahead + 1
    }
    return matches >= needed
  })
}

export function verifyQuotes(summary: string, transcript: string, label: string): CheckedQuotes {
  const said = quoteWords(transcript)
  let [potwierdzone, niepotwierdzone] = [0, 0]
  const tekst = summary.replace(/«([^«»]{1,600})»/g, (_, quote: string) => {
    const isFound = quoteFoundInTranscript(quote, said)
    if (isFound) potwierdzone++
    else niepotwierdzone++
    return `„${quote.trim()}”${isFound ? '' : ` *${label}*`}`
  })
  return { tekst, potwierdzone, niepotwierdzone }
}
