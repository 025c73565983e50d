import type { OcenaRozmowy } from '../records/recruitment'
import { translate } from '../texts/text'

/** What every candidate is rated on, from 1 to 5, with the key of its text. */
export const pytaniaOcenyRozmowy = {
  komunikacja: 'sek.PanelRekrutacja.pytanieOceny_komunikacja',
  doswiadczenie: 'sek.PanelRekrutacja.pytanieOceny_doswiadczenie',
  motywacja: 'sek.PanelRekrutacja.pytanieOceny_motywacja',
  organizacja: 'sek.PanelRekrutacja.pytanieOceny_organizacja',
  wiedza: 'sek.PanelRekrutacja.pytanieOceny_wiedza',
}

/** The question whose mark or note stands at this place of the form. */
export function questionAt(place: string): string {
  const [, key] = Object.entries(pytaniaOcenyRozmowy).find(([id]) => place.endsWith(`/${id}`)) ?? []
  return key ? translate(key) : ''
}

export const ratingLimits = { note: 300, summary: 1000 }

/** With every question, so that a mark which is set and taken back counts as no change. */
export function ratingToEdit(stored: OcenaRozmowy | undefined): OcenaRozmowy {
  const { oceny, notatki, podsumowanie = '' } = stored ?? {}
  const each = <T>(answers: Record<string, T> | undefined, none: T) =>
    Object.fromEntries(Object.keys(pytaniaOcenyRozmowy).map((id) => [id, answers?.[id] ?? none]))
  return { oceny: each(oceny, null), notatki: each(notatki, ''), podsumowanie }
}
