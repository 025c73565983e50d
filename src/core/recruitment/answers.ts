import { translate } from '../texts/text'

/** What a candidate can answer, by the code that the record holds. */
export const doswiadczenieKandydata = {
  brak: 'sek.rekrutacja.dosw_brak',
  do_roku: 'sek.rekrutacja.dosw_do_roku',
  '1_3_lata': 'sek.rekrutacja.dosw_1_3_lata',
  ponad_3_lata: 'sek.rekrutacja.dosw_ponad_3_lata',
}

export const odpowiedziRejestru = {
  tak: 'sek.rekrutacja.rejestr_tak',
  nie: 'sek.rekrutacja.rejestr_nie',
  w_trakcie: 'sek.rekrutacja.rejestr_w_trakcie',
}

export const produktySprzedawane = {
  majatkowe: 'sek.rekrutacja.sprzedawal_majatkowe',
  zycie: 'sek.rekrutacja.sprzedawal_zycie',
  kredyty: 'sek.rekrutacja.sprzedawal_kredyty',
  inne: 'sek.rekrutacja.sprzedawal_inne',
  nic: 'sek.rekrutacja.sprzedawal_nic',
}

/** An answer that the table does not know is shown as it is. */
export function etykietaOdpowiedzi(table: Record<string, string>, code: string | undefined): string {
  return code && Object.hasOwn(table, code) ? translate(table[code]) : (code ?? '')
}

const linkedInProfile = /^https:\/\/(?:[a-z]{2,3}\.)?linkedin\.com\/in\//

export function isLinkedInProfile(address: string | undefined): address is string {
  return linkedInProfile.test(address ?? '')
}

/** As the office typed it, in the form in which links carry it. */
export function normalizujZrodlo(source: string): string {
  return (
    source
      .trim()
      .toLowerCase()
      .replace(/[^\w-]/g, '')
      .slice(0, 30) || 'polecenie'
  )
}
