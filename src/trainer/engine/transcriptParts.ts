// A long talk goes to the model in parts, each of which it turns into notes.

export const longCallPartSize = 15_000
/** Up to here a talk is summarised whole. */
export const longCallThreshold = 18_000

/**
 * A share of the part size: at 15,000 characters a sentence end is looked for only from 9,000 on,
 * so an early full stop makes no tiny part.
 */
const earliestCut = 0.6
const sentenceEnds = ['\n', '. ', '? ', '! ']

/** Cut after a line or a sentence where there is one, else between words. */
export function podzielTranskrypcje(transcript: string, partSize = longCallPartSize): string[] {
  const text = transcript.trim()
  const parts: string[] = []
  let from = 0
  // Each round must move forward, so partSize has to be at least 1. Parts follow one another
  // without overlap.
  while (from < text.length) {
    const to = cutAfter(text, from, partSize)
    parts.push(text.slice(from, to).trim())
    from = to
  }
  // A part of nothing but white space is dropped.
  return parts.filter(Boolean)
}

function cutAfter(text: string, from: number, partSize: number): number {
  const end = from + partSize
  if (end >= text.length) return text.length
  const searchFrom = from + Math.floor(earliestCut * partSize)
  const searched = text.slice(searchFrom, end)
  // lastIndexOf gives -1 for a sign that is absent, so the maximum is negative only when none was
  // found. Otherwise the latest end wins, whichever sign it is.
  const lastEnd = Math.max(...sentenceEnds.map((sign) => searched.lastIndexOf(sign)))
  // The 1 keeps the full stop or line break in this part; the space after it opens the next part
  // and is trimmed there.
  if (lastEnd >= 0) return searchFrom + lastEnd + 1
  const lastSpace = text.lastIndexOf(' ', end)
  // With no space after the start, one unbroken run fills the part and is cut in the middle.
  return lastSpace > from ? lastSpace : end
}

/**
 * hasLabels must be true only if the lines really open with the speakers' names, because the model
 * is told to rely on them. The added sentence brings its own line break, so leaving it out leaves
 * no blank line.
 */
export function promptNotatekCzesci(part: string, number: number, count: number, hasLabels: boolean): string {
  const labels = hasLabels
    ? '\nLinie zaczynają się od „Agent:” albo „Klient:”. To pewna informacja o tym, kto mówi.'
    : ''
  return `Dostajesz CZĘŚĆ ${number} z ${count} transkrypcji rozmowy agenta ubezpieczeniowego z klientem. Zapisało ją rozpoznawanie mowy, więc możliwe są błędy: czytaj z sensem.${labels}

Zrób ZWIĘZŁE NOTATKI ROBOCZE z tej części. Ktoś inny napisze z nich później podsumowanie całej rozmowy. Nie podsumowuj i nie oceniaj, wypisz same fakty.
Punkty do wypisania (pomiń ten, o którym w tej części nie ma mowy):
- fakty o kliencie: rodzina, praca, kredyty, majątek, zdrowie, plany, daty i kwoty dokładnie tak, jak padły;
- polisy, które klient już ma: towarzystwo, zakres, do kiedy;
- potrzeby, obawy i oznaki zainteresowania, z krótkim cytatem;
- obiekcje klienta i odpowiedzi agenta;
- ustalenia, obietnice i terminy: kto, co, kiedy; dzień i godzina dokładnie tak, jak padły;
- dla trenera: pytania agenta słowo w słowo; moment podania kwoty i pierwsza reakcja klienta (cytat); momenty, w których klient się otworzył albo zamknął, i po czym (cytat); obszary ochrony, o które agent pytał.
Nie dopisuj niczego, czego nie ma w tekście. Cytaty przepisuj słowo w słowo i ujmuj w «…».

CZĘŚĆ ${number}/${count}:
"""${part}"""

NOTATKI:`
}
