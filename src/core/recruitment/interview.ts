import type { OcenaRozmowy } from '../records/recruitment'

/** What every candidate is rated on, from 1 to 5, with the key of its text. */
export const pytaniaOcenyRozmowy = {
  komunikacja: 'sek.PanelRekrutacja.pytanieOceny_komunikacja',
  doswiadczenie: 'sek.PanelRekrutacja.pytanieOceny_doswiadczenie',
  motywacja: 'sek.PanelRekrutacja.pytanieOceny_motywacja',
  organizacja: 'sek.PanelRekrutacja.pytanieOceny_organizacja',
  wiedza: 'sek.PanelRekrutacja.pytanieOceny_wiedza',
}

export const ratingLimits = { note: 300, summary: 1000 }

export function ratingToEdit(stored: OcenaRozmowy | undefined): OcenaRozmowy {
  const { oceny = {}, notatki = {}, podsumowanie = '' } = stored ?? {}
  return { oceny, notatki, podsumowanie }
}
