/*
 * Decides how candidates are laid out on the board: who matches the filters, which column each
 * belongs to, how long each has waited and whether that is too long. The waiting time is derived
 * from the history on each call and not stored. The cards use the same functions as the columns,
 * so order and warning rest on one rule.
 */
import type { Stored } from '@/core/database/documents'
import { searched, searchTest } from '@/ui/nameSearch'
import type { Kandydat } from '@/core/records/recruitment'
import { closedStages, type Etap, openStages, stageOf } from '@/core/recruitment/stages'
import { msPerDay } from '@/core/time/days'
import { odczytajCzasMs } from '@/core/time/readTimes'

/** So many days without a word, and he has gone elsewhere. */
const patienceDays: Partial<Record<string, number>> = { nowy: 3, rozmowa: 5 }

type Moving = Pick<Kandydat, 'historia' | 'utworzono'>

export function czasZmianyEtapu({ historia = [], utworzono }: Moving): number | null {
  // Notes and entries with an unreadable time are passed over, so adding a note does not restart
  // the wait.
  const last = historia.findLast(({ co, kiedy }) => /^(Etap|Decyzja):/.test(co) && odczytajCzasMs(kiedy) !== null)
  return odczytajCzasMs(last?.kiedy ?? utworzono)
}

export function dniWEtapie(candidate: Moving, now = Date.now()): number {
  const since = czasZmianyEtapu(candidate)
  // Whole days, so 2.9 counts as 2. An unknown start or one in the future gives 0.
  return since === null ? 0 : Math.max(0, Math.floor((now - since) / msPerDay))
}

export function kandydatZalega(candidate: Moving & Pick<Kandydat, 'etap'>, now = Date.now()): boolean {
  const patience = patienceDays[candidate.etap]
  // A stage without a limit is never overdue.
  return patience !== undefined && dniWEtapie(candidate, now) >= patience
}

type Sought = Partial<Pick<Kandydat, 'imie' | 'nazwisko' | 'email' | 'miasto' | 'telefon' | 'oferta'>>

export function pasujeDoSzukania({ imie, nazwisko, email, miasto, telefon, oferta }: Sought, query: string): boolean {
  return searchTest(query)(searched([imie, nazwisko, email, miasto, oferta?.tytul], [telefon]))
}

export interface StageColumn {
  stage: Etap
  karty: Stored<Kandydat>[]
}

/** The candidates of the open stages, who has waited longest first, and those whose recruitment is over. */
export function budujTabliceKandydatow(
  candidates: readonly Stored<Kandydat>[] = [],
  { ofertaId = '', szukaj = '', teraz = Date.now() } = {},
): { kolumny: StageColumn[]; zamknieci: StageColumn[] } {
  const kept = candidates.filter((one) => (!ofertaId || one.stronaId === ofertaId) && pasujeDoSzukania(one, szukaj))
  // Counted once per candidate, as sorting asks for the same value repeatedly.
  const days = new Map(kept.map((one) => [one, dniWEtapie(one, teraz)]))
  const inStage = (stage: Etap) => kept.filter((one) => stageOf(one).id === stage.id)
  return {
    kolumny: openStages.map((stage) => ({
      stage,
      karty: inStage(stage).sort((a, b) => days.get(b)! - days.get(a)!),
    })),
    zamknieci: closedStages.map((stage) => ({ stage, karty: inStage(stage) })),
  }
}
