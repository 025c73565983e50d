// Who spoke when. All times are in milliseconds.
import type { Wypowiedz } from './segmenter'

export function sumaCzasu(utterances: readonly Wypowiedz[]): number {
  return utterances.reduce((sum, { start, koniec }) => sum + Math.max(0, koniec - start), 0)
}

/** How much of the speech falls before `end`. */
export function czasWOknie(utterances: readonly Wypowiedz[], end: number): number {
  return utterances.reduce((sum, { start, koniec }) => sum + Math.max(0, Math.min(koniec, end) - Math.max(start, 0)), 0)
}

const joiningPauseMs = 2500
/** A shorter "mhm" of the client breaks no monologue. */
const breakingMs = 1200
const breakSlackMs = 200

/** How long the agent went on without the client having his say. */
export function monologiAgenta(agent: readonly Wypowiedz[], klient: readonly Wypowiedz[]): number[] {
  const breakers = klient.filter(({ start, koniec }) => koniec - start >= breakingMs)
  const monologues: Wypowiedz[] = []
  for (const utterance of agent.toSorted((a, b) => a.start - b.start)) {
    const last = monologues.at(-1)
    const isBroken = (before: Wypowiedz) =>
      breakers.some(({ start }) => start >= before.koniec - breakSlackMs && start < utterance.start)
    if (last && utterance.start - last.koniec <= joiningPauseMs && !isBroken(last))
      last.koniec = Math.max(last.koniec, utterance.koniec)
    else monologues.push({ ...utterance })
  }
  return monologues.map(({ start, koniec }) => koniec - start)
}

/** How often the agent cut in while the client was speaking. */
export function wejsciaWSlowo(agent: readonly Wypowiedz[], klient: readonly Wypowiedz[]): number {
  return agent.filter(
    ({ start, koniec }) =>
      koniec - start >= 800 && klient.some((client) => client.start + 700 <= start && client.koniec - 300 > start),
  ).length
}
