/*
 * Turns a finished talk into a note for the client's card, a fuller text for the agent and a text
 * for the calendar. A short talk goes to the model whole; a long one is first read in parts, and
 * the notes from them go into the final prompt with the literal ending. The answer then has its
 * quotes checked against the transcript, is split at the training, and is refused if the card half
 * holds no note.
 */
import { promptLanguageSuffix, stripSpacedDashes } from '@/core/ai/aiText'
import { translate } from '@/core/texts/text'
import { kontrolaPojec, kontrolaPojecDoPromptu, linieAgenta } from '../engine/conductCheck'
import { type MetrykiSpotkania, metrykiDoPromptu } from '../engine/meetingMetrics'
import { longCallThreshold, podzielTranskrypcje, promptNotatekCzesci } from '../engine/transcriptParts'
import { notesBlock, quoted, type TalkContext, termsBlock } from '../talkContext'
import { callSummaryPrompt } from '../texts/trainerPrompts'
import { trainingMarker } from '../texts/trainingMarker'
import { askTrainerModel } from '../askTrainerModel'
import { verifyQuotes } from './quoteCheck'
import { calendarTextForSummary, isNoteForCard, numberedNotes, splitSummaryAtTraining } from './summaryParts'

export interface FinishedTalk {
  transcript: string
  /** The lines say for certain who speaks. */
  maPodpisy: boolean
  liczby: MetrykiSpotkania | null
}

export interface TalkSummary {
  /** Markdown: the note and the agent's training. */
  shown: string
  /** What goes to the client's card. */
  card: string
  /** What the calendar is filled from. */
  calendarText: string
}

interface Work {
  signal: AbortSignal
  onProgress(message: string): void
}

const endingLength = 4000

export async function summarizeConversation(
  { transcript, maPodpisy, liczby }: FinishedTalk,
  context: TalkContext,
  work: Work,
): Promise<TalkSummary> {
  // Trimmed before it is measured, so blank space at the ends cannot push a talk over the
  // threshold.
  const talk = transcript.trim()
  const parts = podzielTranskrypcje(talk)
  // Both conditions count: a talk over the threshold that still comes out as a single part is sent
  // whole.
  const isLong = talk.length > longCallThreshold && parts.length > 1
  const notes = isLong ? await takeNotes(parts, maPodpisy, work, context) : []
  if (isLong) work.onProgress(translate('sek.TrenerAI.piszePodsumowanie'))

  // Blocks that come out empty or false are filtered out before joining, so a talk without terms
  // or client notes leaves no bare heading. A test checks the order of the blocks.
  const prompt = [
    callSummaryPrompt,
    maPodpisy &&
      'To było spotkanie online. Linie transkrypcji zaczynają się od „Agent:” albo „Klient:”. To pewna informacja o tym, kto mówi (dwa osobne źródła dźwięku), więc nie myl agenta z klientem.',
    termsBlock(context, 'użyj tych danych, oceniając, czy odpowiedzi agenta były zgodne z faktami:'),
    notesBlock(context, 'wcześniejsze ustalenia i informacje o tym kliencie'),
    metrykiDoPromptu(liczby),
    kontrolaPojecDoPromptu(kontrolaPojec(linieAgenta(talk))),
    languageRule(),
    isLong ? longTalk(talk, notes) : quoted('PEŁNA TRANSKRYPCJA ROZMOWY:', talk),
    'PODSUMOWANIE:',
  ]
  const answer = await askTrainerModel(prompt.filter(Boolean).join('\n\n'), 0.3, work.signal, context.client)
  const summary = readSummary(answer, talk)
  // Only the card is tested. An answer with training alone would otherwise pass while leaving the
  // client's card empty.
  if (!isNoteForCard(summary.card)) throw new Error(translate('trenerAI.summaryError'))
  return { ...summary, calendarText: calendarTextForSummary(talk, notes) }
}

async function takeNotes(
  parts: readonly string[],
  maPodpisy: boolean,
  { signal, onProgress }: Work,
  { client }: TalkContext,
) {
  const n = parts.length
  let gotowe = 0
  onProgress(translate('sek.TrenerAI.dlugaRozmowaCzytam', { n }))
  // The parts are asked for all at once. Promise.all returns the notes in the order of the parts,
  // whichever finishes first, and gotowe counts the finished ones: if part 3 of 3 comes back
  // first, the progress says 1 of 3. One failure rejects the whole reading.
  return Promise.all(
    parts.map(async (part, place) => {
      const notes = await askTrainerModel(promptNotatekCzesci(part, place + 1, n, maPodpisy), 0.2, signal, client)
      // The final prompt tells the model that the notes cover the whole talk, so a gap must stop
      // the work.
      if (!notes) throw new Error(translate('sek.TrenerAI.pustaNotatkaZCzesci', { p0: place + 1 }))
      gotowe++
      onProgress(translate('sek.TrenerAI.dlugaRozmowaPrzeczytane', { gotowe, n }))
      return notes
    }),
  )
}

function longTalk(talk: string, notes: readonly string[]): string {
  return [
    `ROZMOWA BYŁA DŁUGA. Poniżej są wierne notatki ze wszystkich części (${notes.length}), po kolei, obejmujące całą rozmowę, oraz jej dosłowna końcówka. Cytaty bierz z notatek albo z końcówki.`,
    quoted('NOTATKI Z KOLEJNYCH CZĘŚCI:', numberedNotes(notes)),
    quoted('KOŃCÓWKA ROZMOWY (dosłownie):', talk.slice(-endingLength)),
  ].join('\n\n')
}

function languageRule(): string {
  // These must survive translation because code looks for them: the marker splits off the
  // training, the emoji tell a note from a refusal, and the quotes are compared with the words of
  // the transcript.
  const rule = promptLanguageSuffix(
    `the line ${trainingMarker}, the emoji at the start of every heading, and the verbatim quotes in «…» (they stay in the language of the conversation)`,
  )
  // An empty suffix stays empty, and the caller's filter then drops the block.
  return rule && `${rule.trim()} Translate the heading texts and the words ZIMNY / LETNI / CIEPŁY / GOTOWY too.`
}

function readSummary(answer: string, talk: string): Pick<TalkSummary, 'shown' | 'card'> {
  // The quotes are checked against the whole talk, even when the model saw only notes and the
  // ending.
  const { tekst, potwierdzone, niepotwierdzone } = verifyQuotes(answer, talk, translate('sek.TrenerAI.parafraza'))
  if (niepotwierdzone > 0)
    console.warn(`[Podsumowanie] cytaty: ${potwierdzone} potwierdzone, ${niepotwierdzone} oznaczone jako parafraza`)
  // The split comes before the status is shortened, so only the note loses its bracket: "Status:
  // niewyjaśniona (agent zmienił temat)" becomes "Status: niewyjaśniona". The training stays as it
  // was written.
  const { karta, trening } = splitSummaryAtTraining(stripSpacedDashes(tekst))
  // Whether the agent answered an objection well is for him alone.
  const card = karta.replace(/(Status:\s*\**\s*(?:nie)?wyjaśniona\**)\s*\([^)]*\)/gi, '$1')
  if (!trening) return { shown: card, card }
  const heading = `# 🎓 ${translate('sek.TrenerAI.treningDlaCiebie')}\n*${translate('sek.TrenerAI.treningTylkoTy')}*`
  return { shown: `${card}\n\n---\n\n${heading}\n\n${trening}`, card }
}
