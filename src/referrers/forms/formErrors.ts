import { errorMessage } from '@/core/texts/userError'
import type { BledyOsoby, BledyWynagrodzenia } from '@/core/referrers/referrers'
import type { Translate } from '@/core/texts/text'
import { ServerRefusal } from '../callServer'

/** A text for each wrong field. */
export type BledyPol = Readonly<Record<string, string | undefined>>

/** What the form itself finds wrong. */
export function errorTexts(flags: BledyOsoby & BledyWynagrodzenia, T: Translate): BledyPol {
  const own: BledyPol = { typ: T('wybierzForme'), opis: T('opisBlad'), wartosc: T('wartoscBlad') }
  return Object.fromEntries(Object.keys(flags).map((name) => [name, own[name] ?? T('poleBlad')]))
}

/** What the server found wrong: the fields that it named, in place of the form's own marks. */
export function refusalOf(error: unknown): { message: string; pola: BledyPol | null } {
  return { message: errorMessage(error), pola: error instanceof ServerRefusal ? error.pola : null }
}
